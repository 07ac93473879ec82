import { promisify } from 'node:util';
import { constants, crc32, deflateRaw } from 'node:zlib';
import { signOf } from '../../tools/build/site';

/** A part of a response, such as the content of a file. Keeps its compressed form for further requests. */
export class Piece {
    /** Header of this file in a batch. */
    head?: Piece;
    private compressed?: Promise<Buffer>;
    private ownSign?: string;

    constructor(readonly plain: Buffer) {}

    get sign() {
        this.ownSign ??= signOf(this.plain);
        return this.ownSign;
    }

    compress(): Promise<Buffer> {
        this.compressed ??= compress(this.plain).catch((error) => {
            this.compressed = undefined;
            throw error;
        });
        return this.compressed;
    }
}

const MIN_COMPRESSED_BYTES = 256;

/** Returns deflate blocks that end on a byte boundary, so that further blocks can follow. */
const compress = async (plain: Buffer): Promise<Buffer> => {
    if (plain.length > MIN_COMPRESSED_BYTES) {
        return promisify(deflateRaw)(plain, { level: 5, finishFlush: constants.Z_SYNC_FLUSH });
    }
    const head = Buffer.alloc(5);
    head.writeUInt16LE(plain.length, 1);
    head.writeUInt16LE(~plain.length & 0xffff, 3);
    return Buffer.concat([head, plain]);
};

export const totalLength = (parts: Buffer[]) => parts.reduce((sum, { length }) => sum + length, 0);

const gzipHeader = Buffer.from([0x1f, 0x8b, 8, 0, 0, 0, 0, 0, 0, 0xff]);
const finalBlock = Buffer.from([3, 0]);
const TRAILER_BYTES = 8;

/** Yields the parts of a gzip file on demand: a client that stops reading causes no further work. */
function* gzipParts(pieces: Piece[], packed: Buffer[]) {
    yield gzipHeader;
    let sum = 0;
    for (const [i, { plain }] of pieces.entries()) {
        yield packed[i];
        sum = crc32(plain, sum);
    }
    const end = Buffer.alloc(TRAILER_BYTES);
    end.writeUInt32LE(sum, 0);
    end.writeUInt32LE(totalLength(pieces.map(({ plain }) => plain)), 4);
    yield Buffer.concat([finalBlock, end]);
}

/** Joins all pieces into one gzip file. */
export const gzip = async (pieces: Piece[]) => {
    const packed = await Promise.all(pieces.map((piece) => piece.compress()));
    const length = gzipHeader.length + totalLength(packed) + finalBlock.length + TRAILER_BYTES;
    return { length, parts: gzipParts(pieces, packed) };
};
