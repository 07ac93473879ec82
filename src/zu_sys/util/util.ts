import { plainDecode, plainEncode } from './utf8';

export { call } from './utf8';

/** Decodes UTF-8 without the host's own decoder. */
export const utf8Decode = (bytes?: Uint8Array | ArrayBuffer | null): string =>
    bytes?.byteLength ? plainDecode(bytes) : '';

export const utf8Encode = (text?: string | null): Uint8Array => (text ? plainEncode(text) : new Uint8Array());
