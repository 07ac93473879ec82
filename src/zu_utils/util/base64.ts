import { utf8Encode } from './util';

/** So many bytes are turned into characters at once: more would be too many arguments for one call. */
const STRETCH = 0x8000;

export function bytesToBase64(bytes: Uint8Array): string {
    let binary = '';
    for (let i = 0; i < bytes.length; i += STRETCH) {
        binary += String.fromCharCode(...bytes.subarray(i, i + STRETCH));
    }
    return btoa(binary);
}

export function base64utf8encode(text: string): string {
    return bytesToBase64(utf8Encode(text) ?? new Uint8Array(0));
}
