import { ZUSYS } from 'zu_sys/index';

const MODULE = 'app_a/util/tool';

// biome-ignore lint/suspicious/noExplicitAny: these helpers take whatever a record holds
type Any = any;
type AnyObject = Record<string, Any>;

// ---- copies and comparison

/** Returns a deep copy in which objects of any class, except arrays and maps, are replaced by plain objects. */
export function clone<T>(value: T): T;
export function clone(value: Any): Any {
    if (Array.isArray(value)) return value.map((item) => clone(item));
    if (value instanceof Map) return new Map([...value].map(([key, item]) => [key, clone(item)]));
    if (value === null || typeof value !== 'object') return value;
    return Object.fromEntries(Object.getOwnPropertyNames(value).map((name) => [name, clone(value[name])]));
}

/** Returns a deep copy in which each object keeps its class. Maps, dates and byte arrays aren't copied. */
export function copy<T>(value: T): T;
export function copy(value: Any): Any {
    if (Array.isArray(value)) return value.map((item) => copy(item));
    if (Object.prototype.toString.call(value) !== '[object Object]') return value;
    const made = Object.create(Object.getPrototypeOf(value));
    for (const name in value) made[name] = copy(value[name]);
    return made;
}

export function shallowCopy(record: AnyObject, skipped: string[] = []): AnyObject {
    const made: AnyObject = {};
    for (const name in record) if (!skipped.includes(name)) made[name] = record[name];
    return made;
}

/** Whether `b` has all properties of `a`, with the same values. Additional ones are ignored. */
export function compareObject(a: Any, b: Any): boolean {
    if (typeof a !== typeof b) return false;
    return Object.keys(Object(a)).every((name) => isSame(a[name], b?.[name]));
}

function isSame(a: Any, b: Any): boolean {
    if (Array.isArray(a)) return a.length === b?.length && a.every((item, i) => isSame(item, b[i]));
    if (a instanceof Map) return a.size === b?.size && [...a].every(([key, item]) => isSame(item, b.get(key)));
    return a !== null && typeof a === 'object' ? compareObject(a, b) : a === b;
}

/** Caches the results of a function by its arguments. Objects are returned as JSON copies. */
export function cached<A extends unknown[], R>(run: (...args: A) => R): (...args: A) => R {
    const results = new Map<unknown, R>();
    return (...args) => {
        const key = args.length > 1 ? args.join('\0') : args[0];
        if (!results.has(key)) results.set(key, run(...args));
        const result = results.get(key) as R;
        return result !== null && typeof result === 'object' ? JSON.parse(JSON.stringify(result)) : result;
    };
}

// ---- records and lists

export function initObjValue(record: AnyObject, value: unknown) {
    for (const name in record) record[name] = value;
}

/** Returns a copy of a sparse array without its holes. Null elements stay. */
export function getNotNullEl<T>(list: T[]): T[] {
    return list.filter(() => true);
}

/** Splits a flat list (field, value, field, value ...) into pairs. */
function pairsOf(flat: unknown[]): [string, unknown][] {
    const pairs: [string, unknown][] = [];
    for (let i = 0; i < flat.length; i += 2) pairs.push([flat[i] as string, flat[i + 1]]);
    return pairs;
}

export function checkObjHasValue(record: AnyObject, pairs: unknown[]): boolean {
    return pairsOf(pairs).every(([name, value]) => record[name] === value);
}

export function fixObjAttrByArr(record: AnyObject, pairs: unknown[]) {
    for (const [name, value] of pairsOf(pairs)) record[name] = value;
}

export function condValue(record: Any, path: string | string[]): Any {
    let value = record;
    for (const name of Array.isArray(path) ? path : [path]) {
        if (value === null || value === undefined) return undefined;
        value = value[name];
    }
    return value;
}

export function getObjsValueToArr<T extends object, K extends keyof T>(list: T[], field: K): T[K][] {
    return list.map((record) => record[field]);
}

export function getObjByAttr<T extends AnyObject>(list: T[], pairs: unknown[]): T | null {
    return list.find((record) => checkObjHasValue(record, pairs)) ?? null;
}

export function indexByAttr(list: (AnyObject | null | undefined)[], field: string, value: unknown): number {
    for (let i = list.length - 1; i >= 0; i--) {
        const record = list[i];
        if (record && record[field] === value) return i;
    }
    return -1;
}

export function arrToMap<T extends object, K extends keyof T>(list: T[], field: K): Map<T[K], T> {
    return new Map(list.map((record) => [record[field], record]));
}

export function classifyArr<T extends object, K extends keyof T>(list: T[], field: K): { k: T[K]; v: T[] }[] {
    const groups = new Map<string, { k: T[K]; v: T[] }>();
    for (const record of list) {
        const text = String(record[field]);
        const group = groups.get(text);
        if (group) group.v.push(record);
        else groups.set(text, { k: record[field], v: [record] });
    }
    return [...groups.values()];
}

export function getArrNewlyAdded<T>(old: T[], list: T[]): T[] {
    return list.filter((item) => !old.includes(item));
}

/** Replaces null fields of the target by those of the source. */
export function assignment<T extends object>(target: T, source: Partial<T>): T {
    for (const name in target) {
        if (target[name] === null && Object.hasOwn(source, name)) target[name] = source[name] as T[typeof name];
    }
    return target;
}

export function limitSort(list: number[], _limit: unknown, direction: 1 | -1): number[] {
    return list.sort((a, b) => (a - b) * direction);
}

export function checkValueInString(parts: string[], text: string): boolean {
    return parts.some((part) => text.includes(part));
}

/**
 * Calls the callback for each element, from the last to the first. The callback returns true to remove the element,
 * false to stop. Falsy elements are removed without a call.
 */
export function traversal<T>(list: (T | null | undefined)[] | null | undefined, callback: (item: T) => unknown) {
    if (!list) return;
    let lowestEmpty = -1;
    for (let i = list.length - 1; i >= 0; i--) {
        const item = list[i];
        const result = item ? resultOf(callback, item) : true;
        if (result === false) break;
        if (result !== true) continue;
        list[i] = undefined;
        lowestEmpty = i;
    }
    if (lowestEmpty < 0) return;
    const kept = list.slice(lowestEmpty).filter((item) => item);
    list.splice(lowestEmpty, list.length, ...kept);
}

function resultOf<T>(callback: (item: T) => unknown, item: T): unknown {
    try {
        return callback(item);
    } catch (error) {
        if (ZUSYS.Log.cc.error(MODULE)) ZUSYS.Log.log('traversal, ex: ', error, ', el:', item);
        return undefined;
    }
}

// ---- conditions

export const condMap = {
    '>': (a: Any, b: Any) => a > b,
    '>=': (a: Any, b: Any) => a >= b,
    '<': (a: Any, b: Any) => a < b,
    '=<': (a: Any, b: Any) => a <= b,
    '!=': (a: Any, b: Any) => a !== b,
    '===': (a: Any, b: Any) => a === b,
};

export const calculate = {
    '=': (_a: number, b: number) => b,
    '+': (a: number, b: number) => a + b,
    '*': (a: number, b: number) => a * b,
    '/': (a: number, b: number) => a / b,
    '-': (a: number, b: number) => a - b,
    '^': (a: number, b: number) => a ** b,
};

type Path = string | string[];
type Comparison = [path: Path, value: unknown] | [path: Path, operator: keyof typeof condMap, value: unknown];
type Condition = Comparison | ['or', ...Comparison[]];

/** Whether a record meets all conditions. The last one is checked first. */
export function condsCheck(record: AnyObject, conditions: Condition[]): boolean {
    return !conditions.some((_, i) => !holds(record, conditions[conditions.length - 1 - i]));
}

function holds(record: AnyObject, condition: Condition): boolean {
    if (condition[0] === 'or') {
        return (condition.slice(1) as Comparison[]).reverse().some((comparison) => compares(record, comparison));
    }
    return compares(record, condition as Comparison);
}

function compares(record: AnyObject, comparison: Comparison): boolean {
    const value = condValue(record, comparison[0]);
    if (comparison.length === 2) return value === comparison[1];
    return condMap[comparison[1]](value, comparison[2]);
}

type Pair = [field: string, value: unknown];

/** Whether the record has all pairs, or any of them if the list begins with "or". `negate` inverts the result. */
export function matchByCondition(negate: boolean, condition: Pair[] | ['or', ...Pair[]], record: AnyObject): boolean {
    const matches = ([field, value]: Pair) => record[field] === value;
    const found =
        condition[0] === 'or' ? (condition.slice(1) as Pair[]).some(matches) : (condition as Pair[]).every(matches);
    return negate ? !found : found;
}
