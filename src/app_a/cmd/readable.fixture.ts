const TEXT = 42;
const MAX_TEXT_LENGTH = 64;

/** Formats bytes as hexadecimal numbers, and most texts in quotes without their tag, to make diffs readable. */
export function readable(bytes: Uint8Array): string {
    const words: string[] = [];
    for (let at = 0; at < bytes.length; at++) {
        const text = textAt(bytes, at);
        words.push(text ? `"${text}"` : bytes[at].toString(16).padStart(2, '0'));
        at += text.length;
    }
    return words.join(' ');
}

function textAt(bytes: Uint8Array, at: number): string {
    const length = bytes[at] - TEXT;
    if (length < 3 || length > MAX_TEXT_LENGTH) return '';
    const text = Buffer.from(bytes.subarray(at + 1, at + 1 + length)).toString('latin1');
    return text.length === length && /^[\w$ ]+$/.test(text) ? text : '';
}
