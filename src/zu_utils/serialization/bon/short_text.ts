import { utf8Decode } from 'zu_utils/util/util';

// For texts of a few characters, these functions are faster than the host's encoder and decoder.

const LONE_SURROGATE = 0xfffd;

function isSurrogate(unit: number, first: number): boolean {
    return (unit & 0xfc00) === first;
}

/** Writes the text as UTF-8 into `u8`, beginning at `start`. Returns the position after the text. */
export function encodeShortText(text: string, u8: Uint8Array, start: number): number {
    let at = start;
    for (let i = 0; i < text.length; i++) {
        let code = text.charCodeAt(i);
        if (code < 0x80) {
            u8[at++] = code;
            continue;
        }
        if (code < 0x800) {
            u8[at++] = 0xc0 | (code >> 6);
            u8[at++] = 0x80 | (code & 0x3f);
            continue;
        }
        if (isSurrogate(code, 0xd800) && isSurrogate(text.charCodeAt(i + 1), 0xdc00)) {
            code = text.codePointAt(i++) as number;
            u8[at++] = 0xf0 | (code >> 18);
            u8[at++] = 0x80 | ((code >> 12) & 0x3f);
        } else {
            if (code >= 0xd800 && code < 0xe000) code = LONE_SURROGATE;
            u8[at++] = 0xe0 | (code >> 12);
        }
        u8[at++] = 0x80 | ((code >> 6) & 0x3f);
        u8[at++] = 0x80 | (code & 0x3f);
    }
    return at;
}

/**
 * Reads UTF-8. Converts ASCII and characters of three bytes, such as Chinese; all other texts go to the host's decoder.
 */
export function decodeShortText(u8: Uint8Array, start: number, end: number): string {
    let text = '';
    let at = start;
    while (at < end) {
        const byte = u8[at];
        if (byte < 0x80) {
            text += String.fromCharCode(byte);
            at++;
            continue;
        }
        const second = u8[at + 1];
        const third = u8[at + 2];
        const code = ((byte & 0x0f) << 12) | ((second & 0x3f) << 6) | (third & 0x3f);
        const isWhole = at + 2 < end && byte >> 4 === 0xe && second >> 6 === 2 && third >> 6 === 2;
        if (!isWhole || code < 0x800 || isSurrogate(code, 0xd800) || isSurrogate(code, 0xdc00)) {
            return utf8Decode(u8.subarray(start, end));
        }
        text += String.fromCharCode(code);
        at += 3;
    }
    return text;
}
