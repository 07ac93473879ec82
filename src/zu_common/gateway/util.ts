import { BonBuffer } from 'zu_utils/serialization/bon';
import type { StructInfo } from 'zu_utils/serialization/sinfo';

/** A record class, which is also the type of a table's rows. */
export interface RecordType<T = object> {
    new (): T;
    _$info: StructInfo;
}

/** Returns the full name of a row's record type. */
export const tableOf = (row: object): string => (row.constructor as RecordType)._$info.name;

/** Returns the built-in type of a value in lower case, such as "number", "array" or "map". */
export const toType = (value: unknown): string => Object.prototype.toString.call(value).slice(8, -1).toLowerCase();

/** Returns a deep copy, in which records lose their class. */
export const clone = (value: unknown): unknown => {
    if (Array.isArray(value)) return value.map(clone);
    if (value instanceof Map) return new Map([...value].map(([key, item]) => [key, clone(item)]));
    if (value === null || typeof value !== 'object') return value;
    return Object.fromEntries(Object.entries(value).map(([key, item]) => [key, clone(item)]));
};

/** Whether the values are equal. Objects in the second one may have additional fields. */
export const compareObject = (first: unknown, second: unknown): boolean => {
    if (first === null || first === undefined) return second === null || second === undefined;
    if (typeof first !== 'object') return first === second;
    if (typeof second !== 'object' || second === null) return false;
    if (Array.isArray(first)) {
        const other = second as unknown[];
        return first.length === other.length && first.every((item, i) => compareObject(item, other[i]));
    }
    if (first instanceof Map) {
        const other = second as Map<unknown, unknown>;
        return first.size === other.size && [...first].every(([key, item]) => compareObject(item, other.get(key)));
    }
    return Object.entries(first).every(([key, item]) => compareObject(item, (second as Record<string, unknown>)[key]));
};

/** Returns a row's key as it is written in topics and in the mirror: its BON encoding in hexadecimal. */
export const encodeKey = (key: unknown): string =>
    Array.from(new BonBuffer().write(key).getBuffer(), (byte) => byte.toString(16).padStart(2, '0')).join('');

/** Encodes a record with its type, and any other object with its own `bonEncode`. */
export const serializeBonBuffer = (value: { bonEncode(buffer: BonBuffer): unknown } | null | undefined): BonBuffer => {
    const buffer = new BonBuffer();
    if (!value || '_$info' in value.constructor) buffer.write(value ?? null);
    else value.bonEncode(buffer);
    return buffer;
};

/** Decodes a row from the server. Clears its password, which the client doesn't need. */
export const readRow = (body: Uint8Array): object | null => {
    const row = new BonBuffer(body).read() as { password?: string } | null;
    if (row?.password) row.password = '';
    return row;
};
