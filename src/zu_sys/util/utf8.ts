type Bytes = Uint8Array | ArrayBuffer;

/** Calls `func` with the elements of `args`, or with `args` itself if it isn't an array. */
export const call = <R>(func: (...args: never[]) => R, args: unknown): R =>
    func(...((Array.isArray(args) ? args : [args]) as never[]));

const view = (bytes: Bytes) => (bytes instanceof Uint8Array ? bytes : new Uint8Array(bytes));

// For lead bytes below each limit: number of bytes that follow, and mask of the bits that belong to the character.
const leads = [
    { limit: 0x80, more: 0, mask: 0x7f },
    { limit: 0xe0, more: 1, mask: 0x1f },
    { limit: 0xf0, more: 2, mask: 0x0f },
    { limit: 0xf8, more: 3, mask: 0x07 },
    { limit: 0xfc, more: 4, mask: 0x03 },
    { limit: 0xfe, more: 5, mask: 0x01 },
];

const longText = 20 * 1024 * 1024;

/** Decodes UTF-8 without the host's text decoder. */
export const plainDecode = (input: Bytes): string => {
    const bytes = view(input);
    if (bytes.length > longText) console.warn('utf8Decode: a very long text,', bytes.length);
    const text: string[] = [];
    for (let i = 0; i < bytes.length; ) {
        const byte = bytes[i++];
        const lead = leads.find(({ limit }) => byte < limit);
        if (!lead || i + lead.more > bytes.length) throw new Error('invalid utf8');
        let code = byte & lead.mask;
        for (let n = 0; n < lead.more; n++) code = (code << 6) | (bytes[i++] & 0x3f);
        text.push(code > 0xffff && code <= 0x10ffff ? String.fromCodePoint(code) : String.fromCharCode(code));
    }
    return text.join('');
};

const isHigh = (unit: number) => unit >= 0xd800 && unit < 0xdc00;
const isLow = (unit: number) => unit >= 0xdc00 && unit < 0xe000;

/** Encodes UTF-8 without the host's text encoder. Replaces lone surrogates by the replacement character. */
export const plainEncode = (text: string): Uint8Array => {
    const bytes: number[] = [];
    for (let i = 0; i < text.length; i++) {
        let code = text.charCodeAt(i);
        if (isHigh(code) && isLow(text.charCodeAt(i + 1))) code = text.codePointAt(i++)!;
        else if (isHigh(code) || isLow(code)) code = 0xfffd;
        if (code < 0x80) {
            bytes.push(code);
            continue;
        }
        const more = code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
        bytes.push([0xc0, 0xe0, 0xf0][more - 1] | (code >> (6 * more)));
        for (let n = more - 1; n >= 0; n--) bytes.push(0x80 | ((code >> (6 * n)) & 0x3f));
    }
    return new Uint8Array(bytes);
};

const hasCodec = typeof TextDecoder === 'function' && typeof TextEncoder === 'function';
const decoder = hasCodec ? new TextDecoder('utf-8') : null;
const encoder = hasCodec ? new TextEncoder() : null;

export const utf8Decode = (bytes?: Bytes | null): string =>
    bytes?.byteLength ? (decoder ? decoder.decode(view(bytes)) : plainDecode(bytes)) : '';

export const utf8Encode = (text?: string | null): Uint8Array =>
    text ? (encoder ? encoder.encode(text) : plainEncode(text)) : new Uint8Array();
