import { promisify } from 'node:util';
import { constants, crc32, deflateRaw } from 'node:zlib';
import { signOf } from '../../tools/build/site';

/** Bytes for players. All who ask for them share them, and their packed form, however slowly they take them. */
export class Piece {
    private packing?: Promise<Buffer>;
    private ownSign?: string;

    constructor(readonly plain: Buffer) {}

    get sign() {
        this.ownSign ??= signOf(this.plain);
        return this.ownSign;
    }

    pack(): Promise<Buffer> {
        this.packing ??= pack(this.plain).catch((error) => {
            this.packing = undefined;
            throw error;
        });
        return this.packing;
    }
}

const hardlyAnything = 256;

/** Ends with a whole byte, so that more can follow in the same file. */
const pack = async (plain: Buffer): Promise<Buffer> => {
    if (plain.length > hardlyAnything) {
        return promisify(deflateRaw)(plain, { level: 5, finishFlush: constants.Z_SYNC_FLUSH });
    }
    const head = Buffer.alloc(5);
    head.writeUInt16LE(plain.length, 1);
    head.writeUInt16LE(~plain.length & 0xffff, 3);
    return Buffer.concat([head, plain]);
};

export const lengthOf = (parts: Buffer[]) => parts.reduce((sum, { length }) => sum + length, 0);

const gzipHead = Buffer.from([0x1f, 0x8b, 8, 0, 0, 0, 0, 0, 0, 0xff]);
const noMore = Buffer.from([3, 0]);
const sumAndSize = 8;

/** Whoever reads slowly, or not at all, costs no work but for what they have taken. */
function* fileOf(pieces: Piece[], packed: Buffer[]) {
    yield gzipHead;
    let sum = 0;
    for (const [i, { plain }] of pieces.entries()) {
        yield packed[i];
        sum = crc32(plain, sum);
    }
    const end = Buffer.alloc(sumAndSize);
    end.writeUInt32LE(sum, 0);
    end.writeUInt32LE(lengthOf(pieces.map(({ plain }) => plain)), 4);
    yield Buffer.concat([noMore, end]);
}

/** One gzip file that holds all pieces. */
export const gzip = async (pieces: Piece[]) => {
    const packed = await Promise.all(pieces.map((piece) => piece.pack()));
    const length = gzipHead.length + lengthOf(packed) + noMore.length + sumAndSize;
    return { length, parts: fileOf(pieces, packed) };
};
