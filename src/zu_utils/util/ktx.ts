/**
 * Reads compressed textures from KTX 1 files. parse checks the identifier, detects the byte order,
 * rejects what isn't a plain 2D texture and then walks the mipmap levels in file order. Each
 * level's data is a view into the input, not a copy, so the input must stay unchanged while the
 * texture is in use.
 */
export interface KtxLevel {
    data: Uint8Array;
    width: number;
    height: number;
}

export interface KtxTexture {
    mipmaps: KtxLevel[];
    width: number;
    height: number;
    /** WebGL's internal format of the compressed data. */
    format: number;
    isCubemap: boolean;
    mipmapCount: number;
}

const IDENTIFIER = [0xab, 0x4b, 0x54, 0x58, 0x20, 0x31, 0x31, 0xbb, 0x0d, 0x0a, 0x1a, 0x0a];
const HEADER_SIZE = 64;
const LITTLE_ENDIAN = 0x04030201;

/** Reads a compressed 2D texture from a KTX 1 file, with all mipmap levels or only the first. */
function parse(bytes: Uint8Array, all = true): KtxTexture {
    if (bytes.length < HEADER_SIZE || IDENTIFIER.some((byte, i) => bytes[i] !== byte)) throw errorFor('no KTX 1 file');
    const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
    // If the marker doesn't read as expected, the other fields are read as big-endian.
    const isLittle = view.getUint32(12, true) === LITTLE_ENDIAN;
    const field = (index: number) => view.getUint32(12 + index * 4, isLittle);
    const [type, format, width, height, depth, elements, faces] = [1, 4, 6, 7, 8, 9, 10].map(field);
    if (type !== 0) throw errorFor('not compressed');
    if (height === 0 || depth !== 0 || elements !== 0) throw errorFor('not a plain 2D texture');
    if (faces !== 1) throw errorFor(`${faces} faces`);
    const mipmapCount = Math.max(1, field(11));

    const mipmaps: KtxLevel[] = [];
    // Skips the metadata, whose size is the last header field.
    let at = HEADER_SIZE + field(12);
    for (let level = 0; level < (all ? mipmapCount : 1); level++) {
        const size = view.getUint32(at, isLittle);
        const data = bytes.subarray(at + 4, at + 4 + size);
        if (data.length !== size) throw errorFor('cut off');
        mipmaps.push({ data, width: Math.max(1, width >> level), height: Math.max(1, height >> level) });
        // Levels are padded to multiples of 4 bytes: a size of 10 advances by 4 + 12 = 16.
        at += 4 + Math.ceil(size / 4) * 4;
    }
    return { mipmaps, width, height, format, isCubemap: false, mipmapCount };
}

const errorFor = (reason: string) => new Error(`this KTX file can't be used: ${reason}`);

export const KTX = { parse };
