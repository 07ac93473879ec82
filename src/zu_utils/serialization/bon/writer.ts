/*
 * Encodes values as tagged binary in a growable byte array. `write` first tries the plain values,
 * which become a tag and their bytes. Arrays, maps, objects and instances of classes with a static
 * `bonType` go into a container with a length and a type, and their parts come back to `write`
 * through `encodeOwn`. The methods append at `tail`, and `reserve` may replace `u8` and `view` on
 * the way, so neither may be held across a write. Numbers of several bytes are little-endian,
 * except in `writePInt`.
 */
import { utf8Encode } from 'zu_utils/util/util';
import { encodeShortText } from './short_text';
import {
    ARRAY_TYPE,
    BINARY,
    CONTAINER,
    F32,
    F64,
    FALSE,
    MAP_TYPE,
    NEGATIVE,
    NIL,
    OBJECT_TYPE,
    ONE,
    POSITIVE,
    SAFE_RANGE,
    SHORT,
    TEXT,
    TRUE,
    U16_RANGE,
    U32_RANGE,
    U48_RANGE,
    U64,
    U128,
    ZERO,
} from './tags';

/** A value with its own encoding. */
export interface BonWritable {
    bonEncode(buffer: BonWriter): unknown;
}
/** The writing half of `BonBuffer`. */
export class BonWriter {
    u8: Uint8Array;
    /**
     * Covers the same memory as `u8`, so both must be replaced together.
     */
    view: DataView;
    head: number;
    tail: number;

    constructor(source: number | Uint8Array = 0, head = 0, tail = 0) {
        const given = typeof source !== 'number';
        this.u8 = given ? plainBytes(source) : new Uint8Array(source || 32);
        this.view = viewOf(this.u8);
        this.head = given ? head : 0;
        // For given bytes, a `tail` of 0 means the end of the source, so new writes append after
        // the existing content.
        this.tail = given ? tail || source.length : 0;
    }

    /**
     * Returns a view, not a copy. After `clear`, new writes overwrite these bytes unless the array
     * has been replaced by a larger one.
     */
    getBuffer() {
        return this.u8.subarray(this.head, this.tail);
    }

    clear() {
        this.head = 0;
        this.tail = 0;
    }

    write(value: unknown): this {
        if (this.writePlain(value)) return this;
        // The type is looked up before the first byte, so a rejected value adds nothing itself. If
        // it is nested, the part of the outer container written so far stays in the buffer.
        const type = bonTypeOf(value as object);
        if (type === undefined) {
            const kind = (value as object).constructor?.name ?? typeof value;
            throw new Error(`The serialization of this type is not supported:${kind}`);
        }
        return this.writeCt(value as object, (buffer, content) => {
            buffer.writeU32(type);
            encodeOwn(buffer, content);
        });
    }

    /** Like `write`, but skips values that need a container. */
    writeBase(value: unknown): this {
        // The result is ignored, so a skipped value leaves no trace, not even nil.
        this.writePlain(value);
        return this;
    }

    writeNil() {
        return this.writeU8(NIL);
    }

    writeBool(value: unknown) {
        return this.writeU8(value === true ? TRUE : FALSE);
    }

    /**
     * Writes an integer. Missing values become 0 and fractions are truncated, so that one such value doesn't make the
     * whole save fail.
     */
    writeInt(value: number | null | undefined): this {
        const v = Math.trunc(value ?? 0);
        // Integers from -1 to 19 fit into the tag: -1 is 15, 0 is 16 and 19 is 35.
        if (v >= -1 && v <= 19) return this.writeU8(v + 16);
        const size = Math.abs(v);
        // The negated comparison also rejects NaN, for which `size < SAFE_RANGE` is false.
        if (!(size < SAFE_RANGE)) throw new Error(`this is a bigInteger, can not write as number:${value}`);
        // The tag holds the sign and the width, the bytes after it the magnitude: -300 becomes tag
        // 10, then 2c 01.
        const tag = v < 0 ? NEGATIVE : POSITIVE;
        if (size <= 0xff) return this.writeU8(tag).writeU8(size);
        if (size < U16_RANGE) return this.writeU8(tag + 1).writeU16(size);
        if (size < U32_RANGE) return this.writeU8(tag + 2).writeU32(size);
        if (size < U48_RANGE) return this.writeU8(tag + 3).writeU48(size);
        // `setUint32` drops the fraction and keeps the low 32 bits, so the first call writes the
        // low half and the quotient gives the high half. For positive values this tag equals
        // `U64`.
        return this.writeU8(tag + 4)
            .writeU32(size)
            .writeU32(size / U32_RANGE);
    }

    writeF32(value: number): this {
        // -0 equals 0 as well, so its sign is lost.
        if (value === 0) return this.writeU8(ZERO);
        if (value === 1) return this.writeU8(ONE);
        // Must come before `u8` and `view` are used, since it may replace both.
        this.reserve(5);
        this.u8[this.tail] = F32;
        this.view.setFloat32(this.tail + 1, value, true);
        this.tail += 5;
        return this;
    }

    writeF64(value: number): this {
        if (value === 0) return this.writeU8(ZERO);
        if (value === 1) return this.writeU8(ONE);
        this.reserve(9);
        this.u8[this.tail] = F64;
        this.view.setFloat64(this.tail + 1, value, true);
        this.tail += 9;
        return this;
    }

    /** Writes an integer, given as a number or as 8 or 16 little-endian bytes. */
    writeBigInt(value: number | Uint8Array): this {
        if (typeof value === 'number') return this.writeInt(value);
        // No length is written; the tag alone tells 16 bytes from 8.
        return this.writeU8(value.length === 16 ? U128 : U64).writeBon(value);
    }

    writeUtf8(text: string | null | undefined): this {
        if (typeof text !== 'string' || text.length === 0) return this.writeU8(TEXT);
        // Each UTF-16 unit takes at least one byte, so longer texts can't fit. 40 Chinese
        // characters pass the length check but take 120 bytes: `writeShortText` then returns false
        // without moving `tail`, and the next line overwrites its bytes with tag 107, length 120
        // and the text.
        if (text.length <= SHORT && this.writeShortText(text)) return this;
        return this.writeSized(TEXT, utf8Encode(text) as Uint8Array);
    }

    writeBin(bytes: Uint8Array | null | undefined): this {
        return bytes ? this.writeSized(BINARY, bytes) : this.writeU8(BINARY);
    }

    /**
     * Writes a container. `fill` writes the container's type as a raw u32, then the content. The header is at least as
     * wide as `estimate` requires, as in existing saves.
     */
    writeCt<T>(value: T, fill: (buffer: this, value: T) => void, estimate = 0xffff): this {
        // The length is known only after `fill`, so a gap is left for the header and filled in at
        // the end. The default estimate gives a gap of 3 bytes.
        const start = this.tail;
        let header = headerSize(estimate);
        if (this.tail + header + 4 > this.u8.length) this.reserve(header + 4 + estimate);
        this.tail += header;
        fill(this, value);
        // Includes the four bytes of the type.
        const length = this.tail - start - header;
        if (length > headerLimit(header)) {
            const wider = headerSize(length);
            // Content of 70000 bytes exceeds the 65535 of a 3-byte header and moves up by 2 bytes.
            // The room must exist first, because `copyWithin` stops at the end of the array
            // without an error.
            this.reserve(wider - header);
            this.u8.copyWithin(start + wider, start + header, this.tail);
            this.tail += wider - header;
            header = wider;
        }
        const end = this.tail;
        // Goes back so that the header lands in the gap. `writeHeader` must write exactly `header`
        // bytes, or it would damage the content or leave stray bytes before it.
        this.tail = start;
        this.writeHeader(header, length);
        this.tail = end;
        return this;
    }

    writeArray<T>(items: ArrayLike<T>, writeItem: (item: T) => void): this {
        this.writeInt(items.length);
        for (let i = 0; i < items.length; i++) writeItem(items[i]);
        return this;
    }

    writeMap<K, V>(map: ReadonlyMap<K, V>, writeEntry: (key: K, value: V) => void): this {
        // Entries follow in the map's insertion order, so equal maps filled in a different order
        // give different bytes.
        this.writeInt(map.size);
        for (const [key, value] of map) writeEntry(key, value);
        return this;
    }

    /** Writes nil, or the value's own encoding without a container. */
    writeBonCode(value: unknown): this {
        // `encodeOwn` reads a property of the value, which would throw on null or undefined.
        if (value === null || value === undefined) return this.writeNil();
        encodeOwn(this, value);
        return this;
    }

    /** Appends bytes that are already encoded. */
    writeBon(bytes: Uint8Array): this {
        this.reserve(bytes.length);
        this.u8.set(bytes, this.tail);
        this.tail += bytes.length;
        return this;
    }

    writeU8(value: number): this {
        if (this.tail === this.u8.length) this.reserve(1);
        this.u8[this.tail++] = value;
        return this;
    }

    writeU16(value: number): this {
        this.reserve(2);
        this.view.setUint16(this.tail, value, true);
        this.tail += 2;
        return this;
    }

    writeU32(value: number): this {
        this.reserve(4);
        this.view.setUint32(this.tail, value, true);
        this.tail += 4;
        return this;
    }

    /** Writes an integer from 0 to 2^29 - 1 in 1, 2 or 4 bytes, big-endian. */
    writePInt(value: number): this {
        if (value < 0x80) return this.writeU8(value);
        if (!(value < 2 ** 29)) throw new Error(`invalid pint:${value}`);
        // The top bits of the first byte tell the size: 0 for one byte, 10 for two, 110 for four.
        // 300 becomes 81 2c.
        const size = value < 0x4000 ? 2 : 4;
        this.reserve(size);
        if (size === 2) this.view.setUint16(this.tail, 0x8000 + value);
        else this.view.setUint32(this.tail, 0xc0000000 + value);
        this.tail += size;
        return this;
    }

    private reserve(size: number) {
        const capacity = this.u8.length;
        if (this.tail + size <= capacity) return;
        // With `tail` inside the capacity, the sum alone has room for `size` more bytes; the
        // factor makes further growth rarer. 32 bytes that need 5 more grow to 60. From here on,
        // an array given to the constructor no longer receives the writes.
        const grown = new Uint8Array(Math.floor((size + capacity + 1) * 1.6));
        grown.set(this.u8);
        this.u8 = grown;
        this.view = viewOf(grown);
    }

    private writePlain(value: unknown): boolean {
        if (value === null || value === undefined) this.writeNil();
        else if (typeof value === 'number') encodeNumber(this, value);
        else if (typeof value === 'string') this.writeUtf8(value);
        else if (typeof value === 'boolean') this.writeBool(value);
        else if (value instanceof ArrayBuffer) this.writeBin(new Uint8Array(value));
        else if (ArrayBuffer.isView(value)) this.writeBin(bytesOf(value));
        else return false;
        return true;
    }

    /**
     * Writes a short text in place, many times faster than the host's encoder. Returns false if the text takes more
     * than `SHORT` bytes.
     */
    private writeShortText(text: string): boolean {
        // A UTF-16 unit takes at most three bytes, as a surrogate pair takes four for two units.
        // Without this room, bytes past the end of the array would be dropped silently.
        this.reserve(1 + text.length * 3);
        const start = this.tail + 1;
        const end = encodeShortText(text, this.u8, start);
        if (end - start > SHORT) return false;
        this.u8[this.tail] = TEXT + end - start;
        this.tail = end;
        return true;
    }

    private writeSized(base: number, bytes: Uint8Array): this {
        const size = bytes.length;
        if (size <= SHORT) this.writeU8(base + size);
        else if (size <= 0xff) this.writeU8(base + SHORT + 1).writeU8(size);
        else if (size < U16_RANGE) this.writeU8(base + SHORT + 2).writeU16(size);
        else if (size < U32_RANGE) this.writeU8(base + SHORT + 3).writeU32(size);
        else this.writeU8(base + SHORT + 4).writeU48(size);
        return this.writeBon(bytes);
    }

    private writeU48(value: number): this {
        // The low 16 bits come first; the quotient holds the upper 32, and `setUint32` drops its
        // fraction.
        return this.writeU16(value).writeU32(value / U16_RANGE);
    }

    /**
     * `size` is the width from `headerSize`, tag included. Length 8 in three bytes is 246, 8, 0.
     * Width 9 has no form and throws.
     */
    private writeHeader(size: number, length: number) {
        if (size === 1) this.writeU8(CONTAINER + length);
        else if (size === 2) this.writeU8(CONTAINER + SHORT + 1).writeU8(length);
        else if (size === 3) this.writeU8(CONTAINER + SHORT + 2).writeU16(length);
        else if (size === 5) this.writeU8(CONTAINER + SHORT + 3).writeU32(length);
        else if (size === 7) this.writeU8(CONTAINER + SHORT + 4).writeU48(length);
        else throw new Error('container overflow, the max len is 48bit');
    }
}

/** Converts a `Buffer` of Node.js to a plain `Uint8Array`, since `Buffer.slice` doesn't copy. */
const plainBytes = (bytes: Uint8Array) => (bytes.constructor === Uint8Array ? bytes : bytesOf(bytes));

/**
 * The offset matters for views that begin inside a larger `ArrayBuffer`, such as the result of
 * `subarray`.
 */
function viewOf(bytes: Uint8Array) {
    return new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
}

function bytesOf(view: ArrayBufferView) {
    return new Uint8Array(view.buffer, view.byteOffset, view.byteLength);
}

function headerSize(length: number): number {
    if (length <= SHORT) return 1;
    if (length <= 0xff) return 2;
    if (length < U16_RANGE) return 3;
    if (length < U32_RANGE) return 5;
    return length < U48_RANGE ? 7 : 9;
}

/**
 * Returns the largest length for a header width: 64, 255, 65535 and so on. It must agree with
 * `headerSize`, or `writeCt` would keep a header that is too narrow.
 */
function headerLimit(header: number): number {
    return header === 1 ? SHORT : 2 ** ((header - 1) * 8) - 1;
}

function encodeNumber(buffer: BonWriter, value: number) {
    // NaN and the infinities aren't integers and go to `writeF64`. Whole numbers of 2^53 and more
    // go to `writeInt`, which throws.
    if (Number.isInteger(value)) buffer.writeInt(value);
    else buffer.writeF64(value);
}

/** Returns the type in a value's container, or undefined if the value can't be written. */
function bonTypeOf(value: object): number | undefined {
    if (Array.isArray(value)) return ARRAY_TYPE;
    if (value instanceof Map) return MAP_TYPE;
    const proto = Object.getPrototypeOf(value);
    // a clone of a plain object has the original as its prototype, and is still a plain object
    if (proto === null || proto === Object.prototype || value.constructor === Object) return OBJECT_TYPE;
    // Other classes give their type in a static `bonType`. Without one, as for a Date, the result
    // is undefined and `write` throws.
    return (value.constructor as { bonType?: () => number }).bonType?.();
}

/** Writes only the content, without a container. */
function encodeOwn(buffer: BonWriter, value: unknown) {
    // Checked first, so a class that extends Array or Map can still define its own content.
    if (typeof (value as Partial<BonWritable>).bonEncode === 'function') {
        (value as BonWritable).bonEncode(buffer);
    } else if (Array.isArray(value)) {
        buffer.writeArray(value, (item) => buffer.write(item));
    } else if (value instanceof Map) {
        buffer.writeMap(value, (key, item) => buffer.write(key).write(item));
    } else if (typeof value === 'object' && !(value instanceof ArrayBuffer) && !ArrayBuffer.isView(value)) {
        // No count is written, unlike for arrays and maps; within a container, its length tells
        // where the entries end.
        for (const [key, item] of Object.entries(value as object)) buffer.writeUtf8(key).write(item);
    } else {
        buffer.writeBase(value);
    }
}
