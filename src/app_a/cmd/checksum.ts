import { murmurhash3_32 } from 'zu_utils/util/hash';

/** Stands behind a saved value, with the hash of it. Whoever reads the value itself never gets that far. */
const MARK = 0x5345414c;
const CHECKSUM_BYTES = 8;

export function appendChecksum(value: Uint8Array): Uint8Array {
    const sealed = new Uint8Array(value.length + CHECKSUM_BYTES);
    sealed.set(value);
    const view = new DataView(sealed.buffer, value.length);
    view.setUint32(0, MARK);
    view.setUint32(4, murmurhash3_32(value));
    return sealed;
}

/** What was sealed, or nothing where there is no seal. Throws when a single bit of it has changed. */
export function removeChecksum(sealed: Uint8Array): Uint8Array | undefined {
    const size = sealed.length - CHECKSUM_BYTES;
    if (size < 0) return undefined;
    const view = new DataView(sealed.buffer, sealed.byteOffset + size);
    if (view.getUint32(0) !== MARK) return undefined;
    const value = sealed.subarray(0, size);
    if (view.getUint32(4) !== murmurhash3_32(value)) throw new Error('the seal is broken');
    return value;
}
