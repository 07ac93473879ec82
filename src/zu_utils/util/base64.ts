/*
 * Turns bytes, or the UTF-8 form of a text, into padded Base64.
 */
import { utf8Encode } from './util';

const CHARACTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/';

/** Encodes bytes as Base64. Some hosts have no encoder. */
export function bytesToBase64(bytes: Uint8Array): string {
    let text = '';
    for (let i = 0; i < bytes.length; i += 3) {
        const group = (bytes[i] << 16) | (bytes[i + 1] << 8) | bytes[i + 2];
        for (const shift of [18, 12, 6, 0]) text += CHARACTERS[(group >> shift) & 63];
    }
    // Bytes past the end counted as 0 and gave surplus characters. The single byte 77 yields
    // 'TQAA'; missing is 2, so the result is 'TQ=='.
    const missing = (3 - (bytes.length % 3)) % 3;
    return missing ? text.slice(0, -missing) + '='.repeat(missing) : text;
}

export function base64utf8encode(text: string): string {
    return bytesToBase64(utf8Encode(text) ?? new Uint8Array(0));
}
