import { utf8Decode, utf8Encode } from 'zu_utils/util/util';
import { placeUtf8 } from './place_utf8';

/** A class whose values write themselves and that knows how to read them back. */
export interface BonReadable<T> {
    bonDecode(buffer: BonBuffer): T;
}
export interface BonWritable {
    bonEncode(buffer: BonBuffer): unknown;
}
/** Finds the class of a framed record by its name hash. */
export interface TypeMap {
    getConstructor(hash: number): BonReadable<unknown>;
}

const NIL = 0;
const FALSE = 1;
const TRUE = 2;
const ZERO = 3;
const ONE = 4;
const F32 = 6;
const F64 = 7;
const NEGATIVE = 9;
const INTEGER = 15;
const SMALL_INTEGER_END = 35;
const POSITIVE = 36;
const U64 = 40;
const U128 = 41;
const TEXT = 42;
const BINARY = 111;
const CONTAINER = 180;
const INVALID = 249;
/** Texts, binaries and containers up to this length carry it in their tag. */
const SHORT = 64;

const OBJECT_TYPE = 1;
const ARRAY_TYPE = 2;
const MAP_TYPE = 3;

const U16_RANGE = 2 ** 16;
const U32_RANGE = 2 ** 32;
const U48_RANGE = 2 ** 48;
const SAFE_RANGE = 2 ** 53;

/** A growable little-endian buffer: writes go to its tail, reads come from its head. */
export class BonBuffer {
    static typeMap: TypeMap;

    u8: Uint8Array;
    view: DataView;
    head: number;
    tail: number;

    constructor(source: number | Uint8Array = 0, head = 0, tail = 0) {
        const given = typeof source !== 'number';
        this.u8 = given ? source : new Uint8Array(source || 32);
        this.view = viewOf(this.u8);
        this.head = given ? head : 0;
        this.tail = given ? tail || source.length : 0;
    }

    getBuffer() {
        return this.u8.subarray(this.head, this.tail);
    }

    clear() {
        this.head = 0;
        this.tail = 0;
    }

    // ---- writing

    write(value: unknown): this {
        if (this.writePlain(value)) return this;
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

    /** As `write`, but passes over whatever would need a container. */
    writeBase(value: unknown): this {
        this.writePlain(value);
        return this;
    }

    writeNil() {
        return this.writeU8(NIL);
    }

    writeBool(value: unknown) {
        return this.writeU8(value === true ? TRUE : FALSE);
    }

    /** Nothing counts as 0 and a fraction is cut off: one odd amount must not cost the player the whole save. */
    writeInt(value: number | null | undefined): this {
        const v = Math.trunc(value ?? 0);
        if (v >= -1 && v <= 19) return this.writeU8(v + 16);
        const size = Math.abs(v);
        if (!(size < SAFE_RANGE)) throw new Error(`this is a bigInteger, can not write as number:${value}`);
        const tag = v < 0 ? NEGATIVE : POSITIVE;
        if (size <= 0xff) return this.writeU8(tag).writeU8(size);
        if (size < U16_RANGE) return this.writeU8(tag + 1).writeU16(size);
        if (size < U32_RANGE) return this.writeU8(tag + 2).writeU32(size);
        if (size < U48_RANGE) return this.writeU8(tag + 3).writeU48(size);
        return this.writeU8(tag + 4)
            .writeU32(size)
            .writeU32(size / U32_RANGE);
    }

    writeF32(value: number): this {
        if (value === 0) return this.writeU8(ZERO);
        if (value === 1) return this.writeU8(ONE);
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

    /** A number, or the 8 or 16 little-endian bytes of a greater one. */
    writeBigInt(value: number | Uint8Array): this {
        if (typeof value === 'number') return this.writeInt(value);
        return this.writeU8(value.length === 16 ? U128 : U64).writeBon(value);
    }

    writeUtf8(text: string | null | undefined): this {
        if (typeof text !== 'string' || text.length === 0) return this.writeU8(TEXT);
        if (text.length <= SHORT && this.writeShortText(text)) return this;
        return this.writeSized(TEXT, utf8Encode(text) as Uint8Array);
    }

    writeBin(bytes: Uint8Array | null | undefined): this {
        return bytes ? this.writeSized(BINARY, bytes) : this.writeU8(BINARY);
    }

    /**
     * Frames what `fill` writes: its type as a raw u32, then the content. The header is as wide as the estimate asks,
     * never narrower, since peers and saves hold such frames.
     */
    writeCt<T>(value: T, fill: (buffer: this, value: T) => void, estimate = 0xffff): this {
        const start = this.tail;
        let header = headerSize(estimate);
        if (this.tail + header + 4 > this.u8.length) this.reserve(header + 4 + estimate);
        this.tail += header;
        fill(this, value);
        const length = this.tail - start - header;
        if (length > headerLimit(header)) {
            const wider = headerSize(length);
            this.reserve(wider - header);
            this.u8.copyWithin(start + wider, start + header, this.tail);
            this.tail += wider - header;
            header = wider;
        }
        const end = this.tail;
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
        this.writeInt(map.size);
        for (const [key, value] of map) writeEntry(key, value);
        return this;
    }

    /** Nil, or the value's own encoding without a frame. */
    writeBonCode(value: unknown): this {
        if (value === null || value === undefined) return this.writeNil();
        encodeOwn(this, value);
        return this;
    }

    /** Appends bytes that are bon already. */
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

    /** A small number in 1, 2 or 4 raw bytes, the high one first. */
    writePInt(value: number): this {
        if (value < 0x80) return this.writeU8(value);
        if (!(value < 2 ** 29)) throw new Error(`invalid pint:${value}`);
        const size = value < 0x4000 ? 2 : 4;
        this.reserve(size);
        if (size === 2) this.view.setUint16(this.tail, 0x8000 + value);
        else this.view.setUint32(this.tail, 0xc0000000 + value);
        this.tail += size;
        return this;
    }

    // ---- reading

    getType(): number {
        if (this.head >= this.tail) throw new Error(`getType overflow: ${this.head}`);
        return this.u8[this.head];
    }

    isNil(): boolean {
        if (this.getType() !== NIL) return false;
        this.head++;
        return true;
    }

    read(): unknown {
        return this.decode(this.readTag('read'));
    }

    /** A u64 beyond 2^53 comes as its 8 bytes; who expects such numbers asks `readBigInt`. */
    readInt(): number {
        const tag = this.readTag('readInt');
        if (tag >= INTEGER && tag <= SMALL_INTEGER_END) return tag - 16;
        if (tag < NEGATIVE || tag > U64) throw new Error(`类型错误， 无法读, type: ${tag}`);
        return this.decodeInt(tag) as number;
    }

    readBigInt(): number | Uint8Array {
        const tag = this.readTag('readBigInt');
        if (tag < NEGATIVE || tag > U128) throw new Error(`非大整数， 无法读, type: ${tag}`);
        return this.decodeInt(tag);
    }

    readf(): number {
        const tag = this.readTag('readf');
        if (tag < ZERO || tag > 8) throw new Error('非浮点数， 无法读');
        return this.decode(tag) as number;
    }

    /** A number however it was written: a whole one as an integer, any other as a float. */
    readNumber(): number {
        const tag = this.getType();
        return tag >= ZERO && tag <= 8 ? this.readf() : this.readInt();
    }

    readBool(): boolean {
        const tag = this.readTag('readBool');
        if (tag !== FALSE && tag !== TRUE) throw new Error('非布尔值， 无法读');
        return tag === TRUE;
    }

    readUtf8(): string {
        const tag = this.readTag('readUtf8');
        if (tag < TEXT || tag >= BINARY) throw new Error('非字符串， 无法读');
        return this.decodeText(tag);
    }

    readBin(): Uint8Array {
        const tag = this.readTag('readBin');
        if (tag < BINARY || tag >= CONTAINER) throw new Error('非字二进制， 无法读');
        return this.decodeBinary(tag);
    }

    readCt(): unknown {
        const tag = this.readTag('readCt');
        if (tag < CONTAINER || tag > INVALID) throw new Error('非容器， 无法读');
        return this.decode(tag);
    }

    readArray<T>(readItem: () => T): T[] {
        const count = this.readCount('readArray');
        const items: T[] = [];
        for (let i = 0; i < count; i++) items.push(readItem());
        return items;
    }

    readMap<K, V>(readEntry: () => [K, V]): Map<K, V> {
        const count = this.readCount('readMap');
        const map = new Map<K, V>();
        for (let i = 0; i < count; i++) {
            const [key, value] = readEntry();
            map.set(key, value);
        }
        return map;
    }

    readBonCode<T>(type: BonReadable<T> | Kind<T>): T | null {
        return this.isNil() ? null : decodeOwn(this, type);
    }

    readU8(): number {
        return this.u8[this.take(1)];
    }

    readU16(): number {
        return this.view.getUint16(this.take(2), true);
    }

    readU32(): number {
        return this.view.getUint32(this.take(4), true);
    }

    readPInt(): number {
        const first = this.u8[this.take(1)];
        if (first < 0x80) return first;
        if (first >= 0xe0) throw new Error(`invalid pint:${first}`);
        this.head--;
        return first < 0xc0
            ? this.view.getUint16(this.take(2)) - 0x8000
            : this.view.getUint32(this.take(4)) - 0xc0000000;
    }

    // ---- helpers of both

    private reserve(size: number) {
        const capacity = this.u8.length;
        if (this.tail + size <= capacity) return;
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

    /** Most texts are short: these are written in place, many times faster than an encoder of the host does it. */
    private writeShortText(text: string): boolean {
        this.reserve(1 + text.length * 3);
        const start = this.tail + 1;
        const end = placeUtf8(text, this.u8, start);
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
        return this.writeU16(value).writeU32(value / U16_RANGE);
    }

    private writeHeader(size: number, length: number) {
        if (size === 1) this.writeU8(CONTAINER + length);
        else if (size === 2) this.writeU8(CONTAINER + SHORT + 1).writeU8(length);
        else if (size === 3) this.writeU8(CONTAINER + SHORT + 2).writeU16(length);
        else if (size === 5) this.writeU8(CONTAINER + SHORT + 3).writeU32(length);
        else if (size === 7) this.writeU8(CONTAINER + SHORT + 4).writeU48(length);
        else throw new Error('container overflow, the max len is 48bit');
    }

    /** Moves the head over the next bytes and tells where they begin. */
    private take(size: number): number {
        const start = this.head;
        if (start + size > this.tail) throw new Error(`read overflow: ${start}`);
        this.head = start + size;
        return start;
    }

    private readTag(reader: string): number {
        if (this.head >= this.tail) throw new Error(`${reader} overflow: ${this.head}`);
        return this.u8[this.head++];
    }

    /** An element takes a byte at least, so damaged bytes can't ask for more elements than there are bytes. */
    private readCount(reader: string): number {
        const count = this.readInt();
        if (!(count >= 0 && count <= this.tail - this.head)) throw new Error(`${reader} overflow: ${this.head}`);
        return count;
    }

    private decode(tag: number): unknown {
        if (tag >= CONTAINER) return this.decodeContainer(tag);
        if (tag >= BINARY) return this.decodeBinary(tag);
        if (tag >= TEXT) return this.decodeText(tag);
        if (tag >= NEGATIVE) return this.decodeInt(tag);
        if (tag === F64) return this.view.getFloat64(this.take(8), true);
        if (tag === F32) return this.view.getFloat32(this.take(4), true);
        if (tag > ONE) throw new Error(`unused type :${tag}`);
        return SIMPLE_VALUES[tag];
    }

    private decodeInt(tag: number): number | Uint8Array {
        if (tag >= INTEGER && tag <= SMALL_INTEGER_END) return tag - 16;
        const negative = tag < INTEGER;
        const size = this.decodeSize(tag - (negative ? NEGATIVE : POSITIVE));
        return negative && typeof size === 'number' ? -size : size;
    }

    /** The magnitude of an integer in 1, 2, 4, 6, 8 or 16 bytes: as bytes when a number can't hold it. */
    private decodeSize(width: number): number | Uint8Array {
        if (width < 4) return this.readLength(width);
        const bytes = width === 4 ? 8 : 16;
        const start = this.take(bytes);
        const low = this.view.getUint32(start, true);
        const high = this.view.getUint32(start + 4, true);
        const upperEmpty = width === 4 || this.view.getBigUint64(start + 8, true) === 0n;
        const fits = high < 2 ** 21 || (high === 2 ** 21 && low === 0);
        return upperEmpty && fits ? high * U32_RANGE + low : this.u8.slice(start, start + bytes);
    }

    private readLength(width: number): number {
        if (width === 0) return this.readU8();
        if (width === 1) return this.readU16();
        if (width === 2) return this.readU32();
        return this.readU16() + this.readU32() * U16_RANGE;
    }

    private decodeLength(tag: number, base: number): number {
        const short = tag - base;
        return short <= SHORT ? short : this.readLength(short - SHORT - 1);
    }

    private decodeText(tag: number): string {
        const length = this.decodeLength(tag, TEXT);
        const start = this.take(length);
        const end = start + length;
        if (length > SHORT) return utf8Decode(this.u8.subarray(start, end));
        let text = '';
        for (let i = start; i < end; i++) {
            const byte = this.u8[i];
            if (byte >= 0x80) return utf8Decode(this.u8.subarray(start, end));
            text += String.fromCharCode(byte);
        }
        return text;
    }

    private decodeBinary(tag: number): Uint8Array {
        const length = this.decodeLength(tag, BINARY);
        const start = this.take(length);
        return this.u8.slice(start, start + length);
    }

    private decodeContainer(tag: number): unknown {
        if (tag >= INVALID) throw new Error(`invalid type :${tag}`);
        const length = this.decodeLength(tag, CONTAINER);
        const end = this.head + length;
        if (end > this.tail) throw new Error(`read overflow: ${this.head}`);
        const type = this.readU32();
        if (type === OBJECT_TYPE) return this.decodeObject(end);
        if (type === ARRAY_TYPE) return decodeArray(this);
        if (type === MAP_TYPE) return decodeMap(this);
        return BonBuffer.typeMap.getConstructor(type).bonDecode(this);
    }

    private decodeObject(end: number): Record<string, unknown> {
        const object: Record<string, unknown> = {};
        while (this.head < end) {
            const key = this.readUtf8();
            const value = this.read();
            // Such a key would change what the object inherits, not what it holds.
            if (key !== '__proto__') object[key] = value;
        }
        return object;
    }
}

const SIMPLE_VALUES = [null, false, true, 0, 1];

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

function headerLimit(header: number): number {
    return header === 1 ? SHORT : 2 ** ((header - 1) * 8) - 1;
}

function encodeNumber(buffer: BonBuffer, value: number) {
    if (Number.isInteger(value)) buffer.writeInt(value);
    else buffer.writeF64(value);
}

const decodeArray = (buffer: BonBuffer) => buffer.readArray(() => buffer.read());
const decodeMap = (buffer: BonBuffer) => buffer.readMap(() => [buffer.read(), buffer.read()]);

/** What a value's frame says it is; nothing for values that have no frame. */
function bonTypeOf(value: object): number | undefined {
    if (Array.isArray(value)) return ARRAY_TYPE;
    if (value instanceof Map) return MAP_TYPE;
    const proto = Object.getPrototypeOf(value);
    if (proto === null || proto === Object.prototype) return OBJECT_TYPE;
    return (value.constructor as { bonType?: () => number }).bonType?.();
}

/** The unframed content alone, as records nest it and stores save it. */
function encodeOwn(buffer: BonBuffer, value: unknown) {
    if (typeof (value as Partial<BonWritable>).bonEncode === 'function') {
        (value as BonWritable).bonEncode(buffer);
    } else if (Array.isArray(value)) {
        buffer.writeArray(value, (item) => buffer.write(item));
    } else if (value instanceof Map) {
        buffer.writeMap(value, (key, item) => buffer.write(key).write(item));
    } else if (typeof value === 'object' && !(value instanceof ArrayBuffer) && !ArrayBuffer.isView(value)) {
        for (const [key, item] of Object.entries(value as object)) buffer.writeUtf8(key).write(item);
    } else {
        buffer.writeBase(value);
    }
}

/** A built-in kind of value, named by its constructor. */
type Kind<T> = abstract new (...args: never[]) => T;

const KINDS = new Map<unknown, (buffer: BonBuffer) => unknown>([
    [Array, decodeArray],
    [Map, decodeMap],
    [Number, (buffer) => buffer.readNumber()],
    [String, (buffer) => buffer.readUtf8()],
    [Boolean, (buffer) => buffer.readBool()],
    [ArrayBuffer, (buffer) => buffer.readBin().buffer],
    [Uint8Array, (buffer) => buffer.readBin()],
    [Uint16Array, (buffer) => new Uint16Array(buffer.readBin().buffer)],
    [Uint32Array, (buffer) => new Uint32Array(buffer.readBin().buffer)],
]);

function decodeOwn<T>(buffer: BonBuffer, type: BonReadable<T> | Kind<T>): T {
    const decodeKind = KINDS.get(type);
    return (decodeKind ? decodeKind(buffer) : (type as BonReadable<T>).bonDecode(buffer)) as T;
}
