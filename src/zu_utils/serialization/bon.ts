import { utf8Decode } from 'zu_utils/util/util';
import { decodeShortText } from './bon/short_text';
import {
    ARRAY_TYPE,
    BINARY,
    CONTAINER,
    F32,
    F64,
    FALSE,
    INTEGER,
    INVALID,
    MAP_TYPE,
    NEGATIVE,
    NIL,
    OBJECT_TYPE,
    ONE,
    POSITIVE,
    SHORT,
    SMALL_INTEGER_END,
    TEXT,
    TRUE,
    U16_RANGE,
    U32_RANGE,
    U64,
    U128,
    ZERO,
} from './bon/tags';
import { BonWriter } from './bon/writer';

export type { BonWritable } from './bon/writer';

/** A class that can decode its values. */
export interface BonReadable<T> {
    bonDecode(buffer: BonBuffer): T;
}
/** Finds the class of an encoded record by its name hash. */
export interface TypeMap {
    getConstructor(hash: number): BonReadable<unknown>;
}

/** A growable buffer for the BON format. Writes append at `tail`, reads continue at `head`. */
export class BonBuffer extends BonWriter {
    static typeMap: TypeMap;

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

    /**
     * Reads an integer. One beyond 2^53 results in an error or, in spite of the declared type, in bytes: use
     * `readBigInt` for such numbers.
     */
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

    /** Reads a number that was written either as an integer or as a float. */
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
        return this.u8[this.advance(1)];
    }

    readU16(): number {
        return this.view.getUint16(this.advance(2), true);
    }

    readU32(): number {
        return this.view.getUint32(this.advance(4), true);
    }

    readPInt(): number {
        const first = this.u8[this.advance(1)];
        if (first < 0x80) return first;
        if (first >= 0xe0) throw new Error(`invalid pint:${first}`);
        this.head--;
        return first < 0xc0
            ? this.view.getUint16(this.advance(2)) - 0x8000
            : this.view.getUint32(this.advance(4)) - 0xc0000000;
    }

    /** Moves `head` past the next bytes and returns their start. */
    private advance(size: number): number {
        const start = this.head;
        if (start + size > this.tail) throw new Error(`read overflow: ${start}`);
        this.head = start + size;
        return start;
    }

    private readTag(reader: string): number {
        if (this.head >= this.tail) throw new Error(`${reader} overflow: ${this.head}`);
        return this.u8[this.head++];
    }

    /**
     * Reads the number of elements. Each takes at least one byte, so damaged data can't request more elements than
     * there are bytes.
     */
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
        if (tag === F64) return this.view.getFloat64(this.advance(8), true);
        if (tag === F32) return this.view.getFloat32(this.advance(4), true);
        if (tag > ONE) throw new Error(`unused type :${tag}`);
        return SIMPLE_VALUES[tag];
    }

    private decodeInt(tag: number): number | Uint8Array {
        if (tag >= INTEGER && tag <= SMALL_INTEGER_END) return tag - 16;
        const negative = tag < INTEGER;
        const size = this.decodeSize(tag - (negative ? NEGATIVE : POSITIVE));
        return negative && typeof size === 'number' ? -size : size;
    }

    /** Reads the absolute value of an integer in 1, 2, 4, 6, 8 or 16 bytes. Returns the bytes if it exceeds 2^53. */
    private decodeSize(width: number): number | Uint8Array {
        if (width < 4) return this.readLength(width);
        const bytes = width === 4 ? 8 : 16;
        const start = this.advance(bytes);
        const low = this.view.getUint32(start, true);
        const high = this.view.getUint32(start + 4, true);
        const upperEmpty = width === 4 || this.u8.subarray(start + 8, start + bytes).every((byte) => byte === 0);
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
        const start = this.advance(length);
        const end = start + length;
        if (length <= SHORT) return decodeShortText(this.u8, start, end);
        return utf8Decode(this.u8.subarray(start, end));
    }

    private decodeBinary(tag: number): Uint8Array {
        const length = this.decodeLength(tag, BINARY);
        const start = this.advance(length);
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
            // This key would change the object's prototype.
            if (key !== '__proto__') object[key] = value;
        }
        return object;
    }
}

const SIMPLE_VALUES = [null, false, true, 0, 1];

const decodeArray = (buffer: BonBuffer) => buffer.readArray(() => buffer.read());
const decodeMap = (buffer: BonBuffer) => buffer.readMap(() => [buffer.read(), buffer.read()]);

/** Constructor of a built-in type. */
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
