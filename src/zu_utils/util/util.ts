// biome-ignore lint/suspicious/noExplicitAny: handlers can have any signature
export type AnyFunction = (...args: any[]) => any;

/**
 * Calls a function: an array contains the arguments, any other value is the only argument. Tasks, frame steps and
 * handlers are called like this.
 */
export function call(func: AnyFunction, args?: unknown) {
    return Array.isArray(args) ? func(...args) : func(args);
}

export function objCall(obj: object, name: string, args?: unknown) {
    const target = obj as Record<string, AnyFunction>;
    return Array.isArray(args) ? target[name](...args) : target[name](args);
}

export type Path = string | readonly (string | number)[];
type Keyed = Record<string | number, unknown>;

/** Splits a path. Stops at an empty segment: 'a..b.c' gives ['a', '.b.c']. */
function splitPath(path: string, separator: string): string[] {
    const keys: string[] = [];
    let start = 0;
    for (;;) {
        const end = path.indexOf(separator, start);
        if (end <= start) break;
        keys.push(path.slice(start, end));
        start = end + separator.length;
    }
    keys.push(path.slice(start));
    return keys;
}

export function getValue(obj: unknown, path: Path, separator = '.'): unknown {
    const keys = typeof path === 'string' ? splitPath(path, separator) : path;
    let value = obj;
    for (const key of keys) {
        if (value === undefined || value === null) return value;
        value = (value as Keyed)[key];
    }
    return value;
}

/** Sets the value at a path, creates missing containers on the way, and returns the old value. */
export function setValue(obj: object, path: Path, value: unknown, separator = '.'): unknown {
    const isText = typeof path === 'string';
    const keys = isText ? splitPath(path, separator) : path;
    const isIndex = (key: string | number) => (isText ? /^[1-9]/.test(key as string) : Number.isInteger(key));
    const last = keys.length - 1;
    let holder = obj as Keyed;
    for (let i = 0; i < last; i++) {
        if (!holder[keys[i]]) holder[keys[i]] = isIndex(keys[i + 1]) ? [] : {};
        holder = holder[keys[i]] as Keyed;
    }
    const old = holder[keys[last]];
    holder[keys[last]] = value;
    return old;
}

type OnDiff<C, K, V> = (ctx: C, key: K, a: V | undefined, b: V | undefined) => void;

/** Calls `callback` for every key whose values differ. Returns the number of keys that both maps have. */
export function mapDiff<K, V, C>(a: Map<K, V>, b: Map<K, V>, callback: OnDiff<C, K, V>, ctx: C): number {
    return diff(entriesOf(a), entriesOf(b), callback, ctx);
}

/**
 * Like `mapDiff`, for two objects whose numbers of keys are given. Ignores the framework's own keys, which begin with
 * "_$".
 */
export function objDiff<V, C>(
    a: Record<string, V>,
    aCount: number,
    b: Record<string, V>,
    bCount: number,
    callback: OnDiff<C, string, V>,
    ctx: C,
): number {
    return diff(membersOf(a, aCount), membersOf(b, bCount), callback, ctx);
}

interface Entries<K, V> {
    size: number;
    get(key: K): V | undefined;
    keys(): Iterable<K>;
}

const entriesOf = <K, V>(map: Map<K, V>): Entries<K, V> => map;

const membersOf = <V>(obj: Record<string, V>, size: number): Entries<string, V> => ({
    size,
    get: (key) => obj[key],
    keys: () => enumerableKeys(obj),
});

function* enumerableKeys(obj: object) {
    for (const key in obj) if (!key.startsWith('_$')) yield key;
}

function diff<K, V, C>(a: Entries<K, V>, b: Entries<K, V>, callback: OnDiff<C, K, V>, ctx: C): number {
    const [first, second] = a.size < b.size ? [b, a] : [a, b];
    const report = (key: K) => callback(ctx, key, a.get(key), b.get(key));
    let common = 0;
    for (const key of first.keys()) {
        const value = first.get(key);
        if (value === undefined) continue;
        const other = second.get(key);
        if (other !== undefined) common++;
        if (value !== other) report(key);
    }
    if (common < second.size) {
        for (const key of second.keys()) {
            if (first.get(key) === undefined && second.get(key) !== undefined) report(key);
        }
    }
    return common;
}

export function arrayEqual(a: ArrayLike<unknown>, b: ArrayLike<unknown>): boolean {
    if (a === b) return true;
    if (a.length !== b.length) return false;
    for (let i = 0; i < a.length; i++) if (a[i] !== b[i]) return false;
    return true;
}

export function arrInsert<T>(arr: readonly T[], item: T, index = arr.length): T[] {
    const copy = [...arr];
    copy.splice(Math.max(index, 0), 0, item);
    return copy;
}

export function arrDelete<T>(arr: T[], index: number): T[] {
    return index < 0 || index >= arr.length ? arr : arr.filter((_, i) => i !== index);
}

export function arrRemove<T>(arr: T[], item: T): T[] {
    return arrDelete(arr, arr.indexOf(item));
}

export function arrSet<T>(arr: T[], item: T, index: number): T[] {
    if (index < 0 || index >= arr.length) return arr;
    const copy = [...arr];
    copy[index] = item;
    return copy;
}

/** Removes the item from the array itself. The last item takes its place. */
export function arrDrop<T>(arr: T[], item: T): number {
    const index = arr.indexOf(item);
    if (index < 0) return index;
    const last = arr.pop() as T;
    if (index < arr.length) arr[index] = last;
    return index;
}

export function unique<T>(arr: Iterable<T>): T[] {
    return [...new Set(arr)];
}

// Keep a leading byte order mark, so that decoding returns exactly the encoded text.
const decoder = new TextDecoder('utf-8', { ignoreBOM: true });
const encoder = new TextEncoder();

export function utf8Decode(bytes: ArrayBuffer | Uint8Array | null | undefined): string {
    return bytes && bytes.byteLength !== 0 ? decoder.decode(bytes) : '';
}

/** Parses JSON. Ignores a byte order mark, which some editors write. */
export function parseJson<T>(bytes: ArrayBuffer | Uint8Array): T {
    return JSON.parse(utf8Decode(bytes).replace(/^\ufeff/, ''));
}

/** Encodes a text as UTF-8. Returns null for an empty text. */
export function utf8Encode(text: string | null | undefined): Uint8Array | null {
    return text ? encoder.encode(text) : null;
}

export function ab2hex(bytes: ArrayBuffer | Uint8Array): string {
    return Array.from(new Uint8Array(bytes), (byte) => byte.toString(16).padStart(2, '0')).join('');
}

export function hex2ab(hex: string): Uint8Array {
    return Uint8Array.from({ length: hex.length / 2 }, (_, i) => Number.parseInt(hex.slice(i * 2, i * 2 + 2), 16));
}

export function mapCopy<K, V>(src: Map<K, V>, dst: Map<K, V>): Map<K, V> {
    for (const [key, value] of src) dst.set(key, value);
    return dst;
}

interface ModuleRecord {
    exports: Record<string, unknown>;
}
type ExportTest<A> = (value: unknown, arg: A) => boolean;

function findExport<A>(module: ModuleRecord, test: ExportTest<A>, arg: A): string | undefined {
    return Object.keys(module.exports).find((name) => test(module.exports[name], arg));
}

/** Finds the first export that passes the test. Returns a function that reads its current value. */
export function getExportFunc<A>(module: ModuleRecord, test: ExportTest<A>, arg: A): (() => unknown) | undefined {
    const name = findExport(module, test, arg);
    return name === undefined ? undefined : () => module.exports[name];
}

export function getExport<A>(module: ModuleRecord, test: ExportTest<A>, arg: A): unknown {
    return getExportFunc(module, test, arg)?.();
}

export function checkType(value: unknown, base: AnyFunction | (abstract new (...args: never[]) => unknown)): boolean {
    return typeof value === 'function' && value.prototype instanceof base;
}

export function checkInstance(value: unknown, type: abstract new (...args: never[]) => unknown): boolean {
    return value instanceof type;
}

export const isNumber = (value: unknown): value is number => typeof value === 'number';
export const isString = (value: unknown): value is string => typeof value === 'string';
export const isFunction = (value: unknown): value is AnyFunction => typeof value === 'function';
export const isBoolean = (value: unknown): value is boolean => typeof value === 'boolean';

export function EmptyFunc<T>(first?: T, ..._rest: unknown[]): T | undefined {
    return first;
}

export function isPrimaryDataType(value: unknown): boolean {
    return value === undefined || value === null || isString(value) || isNumber(value) || isBoolean(value);
}

export function objToPrimaryData(obj: Record<string, unknown>): Record<string, string> {
    return Object.fromEntries(
        Object.entries(obj).map(([key, value]) => [key, isString(value) ? value : JSON.stringify(value)]),
    );
}

export function toString(value: unknown): unknown {
    if (isPrimaryDataType(value) || isFunction(value)) return value;
    try {
        return JSON.stringify(value);
    } catch {
        return String(value);
    }
}

/** Splits a number at its first inner 0: 1203 gives [12, 3]. */
export function splitFirstZero(n: number): [number, number] {
    const digits = String(n);
    const zero = digits.indexOf('0');
    if (zero < 0 || zero === digits.length - 1) return [0, n];
    return [Number(digits.slice(0, zero)), Number(digits.slice(zero + 1))];
}

export function deepCopy<T>(value: T): T {
    if (isPrimaryDataType(value) || isFunction(value)) return value;
    if (value instanceof ArrayBuffer) return value.slice(0) as T;
    if (ArrayBuffer.isView(value)) return copyView(value);
    return JSON.parse(JSON.stringify(value));
}

/** Copies a typed array and its bytes. */
export function copyView<T extends ArrayBufferView>(view: T): T {
    const bytes = view.buffer.slice(view.byteOffset, view.byteOffset + view.byteLength);
    return new (view.constructor as new (buffer: ArrayBufferLike) => T)(bytes);
}

const CHARACTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789';

/** Returns random letters and digits. Not secure: use `cryptoRandomInts` for secrets. */
export const randomString = (length: number): string =>
    Array.from({ length }, () => CHARACTERS[Math.floor(Math.random() * CHARACTERS.length)]).join('');

export function upperFirst(text: string): string {
    return text.charAt(0).toUpperCase() + text.slice(1);
}

/** Throws if a member isn't in the schema (type names by member) or has another type. */
export function validate(obj: Record<string, unknown>, schema: Record<string, string>): void {
    for (const [key, value] of Object.entries(obj)) {
        if (!Object.hasOwn(schema, key)) {
            const known = Object.keys(schema).map((name) => ` ${name}`);
            throw new Error(`Unknown property, ${key}. Valid properties are:${known.join('')}`);
        }
        if (typeof value !== schema[key]) throw new Error(`${typeof value},${key}`);
    }
}
