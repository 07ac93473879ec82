/**
 * Encodes text as UTF-8 straight into the caller's array, which needs room for up to three bytes
 * per UTF-16 unit, since writes past its end are dropped silently.
 */
const LONE_SURROGATE = 0xfffd;

function isSurrogate(unit: number, first: number): boolean {
    return (unit & 0xfc00) === first;
}

/** Writes the text as UTF-8 into the bytes and tells where it ends. */
export function placeUtf8(text: string, u8: Uint8Array, start: number): number {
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
        // At the end of the text, `charCodeAt` gives NaN, which fails the check, so a final high
        // surrogate counts as lone.
        if (isSurrogate(code, 0xd800) && isSurrogate(text.charCodeAt(i + 1), 0xdc00)) {
            // Both halves are consumed here: U+1F600 becomes f0 9f 98 80.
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
