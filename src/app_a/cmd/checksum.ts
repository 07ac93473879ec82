import { murmurhash3_32 } from 'zu_utils/util/hash';

/** Marks a checksum at the end of a saved value. */
const MARK = 0x5345414c;
const CHECKSUM_BYTES = 8;

export function appendChecksum(value: Uint8Array): Uint8Array {
    const bytes = new Uint8Array(value.length + CHECKSUM_BYTES);
    bytes.set(value);
    const view = new DataView(bytes.buffer, value.length);
    view.setUint32(0, MARK);
    view.setUint32(4, murmurhash3_32(value));
    return bytes;
}

/** Returns the value without its checksum; undefined if it has none. Throws if the value has changed. */
export function removeChecksum(bytes: Uint8Array): Uint8Array | undefined {
    const size = bytes.length - CHECKSUM_BYTES;
    if (size < 0) return undefined;
    const view = new DataView(bytes.buffer, bytes.byteOffset + size);
    if (view.getUint32(0) !== MARK) return undefined;
    const value = bytes.subarray(0, size);
    if (view.getUint32(4) !== murmurhash3_32(value)) throw new Error("the checksum doesn't match");
    return value;
}
