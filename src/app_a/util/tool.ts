import { ClientDate } from 'app_a/util/client_date';
import { ZUSYS } from 'zu_sys/index';
import { randomInt } from 'zu_utils/math/math';

const MODULE = 'app_a/util/tool';

// biome-ignore lint/suspicious/noExplicitAny: these helpers take whatever a record holds
type Any = any;
type AnyObject = Record<string, Any>;

// ---- exact arithmetic

export type FloatOperator = 'add' | 'sub' | 'mul' | 'div';

/**
 * Sums, differences, products and quotients as they are on paper: 0.1 and 0.2 make 0.3. Answers NaN when it can't.
 * With `digits` the result is rounded to as many decimals.
 */
export function floatOperation(a: number, b: number, operation: FloatOperator, digits?: number | null): number {
    if (operation === 'div' && b === 0) return refuse('error', '0不能做除数');
    if (!isRealNum(a) || !isRealNum(b) || !operation) return refuse('warn', '传入参数错误');
    const result = calculateExactly(a, b, operation);
    return digits ? fixed(result, digits) : result;
}

function calculateExactly(a: number, b: number, operation: FloatOperator): number {
    const decimalsA = countDecimals(a);
    const decimalsB = countDecimals(b);
    const decimals = Math.max(decimalsA, decimalsB);
    if (operation === 'add') return (shift(a, decimals) + shift(b, decimals)) / 10 ** decimals;
    if (operation === 'sub') return (shift(a, decimals) - shift(b, decimals)) / 10 ** decimals;
    const wholeA = shift(a, decimalsA);
    const wholeB = shift(b, decimalsB);
    if (operation === 'mul') return (wholeA * wholeB) / 10 ** (decimalsA + decimalsB);
    if (operation !== 'div') return 0;
    const places = decimalsB - decimalsA;
    return places < 0 ? wholeA / wholeB / 10 ** -places : (wholeA / wholeB) * 10 ** places;
}

function refuse(level: 'warn' | 'error', message: string): number {
    if (ZUSYS.Log.cc[level](MODULE)) ZUSYS.Log.log(message);
    return Number.NaN;
}

/** A number of so many decimals as a whole one. */
function shift(value: number, decimals: number): number {
    return decimals === 0 ? value : Math.round(value * 10 ** decimals);
}

function countDecimals(value: number): number {
    if (Number.isInteger(value)) return 0;
    // Nearly all amounts have one or two; asking their text takes ten times as long.
    if (Math.round(value * 10) / 10 === value) return 1;
    if (Math.round(value * 100) / 100 === value) return 2;
    const [digits, exponent = '0'] = String(value).split('e');
    const decimals = (digits.split('.')[1] ?? '').length;
    return Math.max(decimals - Number(exponent), 0);
}

/** A number in the middle between two goes by how it is stored, as in `toFixed`. */
function fixed(value: number, digits: number): number {
    return countDecimals(value) <= digits ? value : Number(value.toFixed(digits));
}

// ---- what kind of value it is

/** "Array", "Object", "Map", "Number", "String", "Null" ... */
export function getTypeof(value: unknown): string {
    return Object.prototype.toString.call(value).slice(8, -1);
}

export function checkTypeof(value: unknown, kind: string): boolean {
    return getTypeof(value) === kind;
}

export function toType(value: unknown): string {
    return getTypeof(value).toLowerCase();
}

export function isArr(value: unknown): value is unknown[] {
    return Array.isArray(value);
}

/** Numbers, and texts that read as one. */
export function isRealNum(value: unknown): boolean {
    return value !== '' && value !== null && value !== undefined && !Number.isNaN(Number(value));
}

// ---- copies and comparison

/** A deep copy without classes. */
export function clone<T>(value: T): T;
export function clone(value: Any): Any {
    if (Array.isArray(value)) return value.map((item) => clone(item));
    if (value instanceof Map) return new Map([...value].map(([key, item]) => [key, clone(item)]));
    if (value === null || typeof value !== 'object') return value;
    return Object.fromEntries(Object.getOwnPropertyNames(value).map((name) => [name, clone(value[name])]));
}

/** A deep copy in which each record keeps its class. */
export function copy<T>(value: T): T;
export function copy(value: Any): Any {
    if (Array.isArray(value)) return value.map((item) => copy(item));
    if (value === null || typeof value !== 'object') return value;
    const made = Object.create(Object.getPrototypeOf(value));
    for (const name in value) made[name] = copy(value[name]);
    return made;
}

export function shallowCopy(record: AnyObject, skipped: string[] = []): AnyObject {
    const made: AnyObject = {};
    for (const name in record) if (!skipped.includes(name)) made[name] = record[name];
    return made;
}

/** Whether `b` has all that `a` has. What only `b` has doesn't matter. */
export function compareObject(a: Any, b: Any): boolean {
    if (typeof a !== typeof b) return false;
    return Object.keys(Object(a)).every((name) => isSame(a[name], b?.[name]));
}

function isSame(a: Any, b: Any): boolean {
    if (Array.isArray(a)) return a.length === b?.length && a.every((item, i) => isSame(item, b[i]));
    if (a instanceof Map) return a.size === b?.size && [...a].every(([key, item]) => isSame(item, b.get(key)));
    return a !== null && typeof a === 'object' ? compareObject(a, b) : a === b;
}

/** Runs the function once for the same arguments. Records, lists and maps come back as copies. */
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

/** The elements that are there: null is, a hole isn't. */
export function getNotNullEl<T>(list: T[]): T[] {
    return list.filter(() => true);
}

/** Pairs stand in one flat list: field, value, field, value ... */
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
    for (const name of Array.isArray(path) ? path : [path]) value = value?.[name];
    return value ?? undefined;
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

/** Fills the fields that hold null. */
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
 * Hands the elements to the callback, the last one first. It answers true to have one taken out, false to stop. The
 * list then closes up.
 */
export function traversal<T>(list: (T | null | undefined)[] | null | undefined, callback: (item: T) => unknown) {
    if (!list) return;
    let lowestEmpty = -1;
    for (let i = list.length - 1; i >= 0; i--) {
        const item = list[i];
        const answer = item ? answerOf(callback, item) : true;
        if (answer === false) break;
        if (answer !== true) continue;
        list[i] = undefined;
        lowestEmpty = i;
    }
    if (lowestEmpty < 0) return;
    const kept = list.slice(lowestEmpty).filter((item) => item);
    list.splice(lowestEmpty, list.length, ...kept);
}

function answerOf<T>(callback: (item: T) => unknown, item: T): unknown {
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

/** Whether all conditions hold; the last one is asked first. */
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

/** Whether the record has all pairs, or any of them when the list begins with "or". */
export function matchByCondition(negate: boolean, condition: Pair[] | ['or', ...Pair[]], record: AnyObject): boolean {
    const matches = ([field, value]: Pair) => record[field] === value;
    const found =
        condition[0] === 'or' ? (condition.slice(1) as Pair[]).some(matches) : (condition as Pair[]).every(matches);
    return negate ? !found : found;
}

// ---- texts

const twoDigits = (value: number) => String(value).padStart(2, '0');

export function formatTime(seconds: number): string {
    const parts = [seconds / 3600, (seconds % 3600) / 60, seconds % 60];
    return parts.map((part) => twoDigits(Math.floor(part))).join(':');
}

export function toThousands(value?: number | null): string {
    return String(value ?? 0).replace(/\B(?=(\d{3})+$)/g, ',');
}

export function formatTitle(text: string, length: number): string {
    return text.length > length ? `${text.slice(0, length)}...` : text;
}

const UNITS: [size: number, name: string][] = [
    [1e9, 'b'],
    [1e6, 'm'],
    [1e3, 'k'],
];

export function unitConvert(value: number): string {
    const unit = UNITS.find(([size]) => value >= size);
    return unit ? (Math.floor(value / (unit[0] / 10)) / 10).toFixed(1) + unit[1] : String(value);
}

export function numberConvert(value: number): string {
    if (value >= 1e7) return `${Math.floor(value / 1e7)}万贯`;
    return value >= 1e3 ? `${Math.floor(value / 1e3)}贯` : String(value);
}

/** Keeps the digits before the first separator of thousands. */
export function numberFloor(value: number): number {
    const digits = String(BigInt(Math.floor(value)));
    const kept = digits.length % 3 || 3;
    return Number(digits.slice(0, kept).padEnd(digits.length, '0'));
}

/** Reads one to four numbers as the sides of a box. */
export function padding(text: string): Record<string, number> {
    const [top, right = top, bottom = top, left = right] = text.split(' ').map(Number);
    const sides = { paddingTop: top, paddingRight: right, paddingBottom: bottom, paddingLeft: left };
    return Object.fromEntries(Object.entries(sides).filter(([, size]) => size));
}

export function stroke(color = '#000', width = 2) {
    return { outlineColor: color, outlineWidth: width };
}

const FULL_WIDTH = /[\u4e00-\u9fa5。？！，、；：“”‘’（）《》〈〉【】『』「」﹃﹄〔〕…—～﹏￥]/;

/** About how wide a text is; letters and digits take two thirds of a character. */
export function calcTextWidth(text: string, fontSize: number): number {
    let width = 0;
    for (const char of text) {
        if (char === '\n') continue;
        width += FULL_WIDTH.test(char) ? fontSize : fontSize - 3 * (fontSize / 9);
    }
    return width;
}

const UNIT_SECONDS = [1, 60, 3600, 86400];

/** Writes a time by a pattern such as "x时x分x秒". Units that would come before the first one above 0 are left out. */
export function dateForm(seconds: number, format: string, keepZeros = false): string {
    const labels = format.split('x').slice(1).reverse();
    let rest = seconds;
    let text = '';
    for (const [i, label] of labels.entries()) {
        if (rest === 0 && !keepZeros) break;
        const share = i === labels.length - 1 ? rest : rest % UNIT_SECONDS[i + 1];
        text = share / UNIT_SECONDS[i] + label + text;
        rest -= share;
    }
    return text;
}

// ---- days

/** Days change at midnight of UTC+8. `scale` is 1 for seconds and 1000 for milliseconds. */
export function isSameDay(a: number, b: number, scale = 1): boolean {
    const dayOf = (time: number) => Math.floor((time + ClientDate.EightHour * scale) / (ClientDate.OneDay * scale));
    return dayOf(a) === dayOf(b);
}

/** Weeks begin on Monday; times are seconds. */
export function isSameWeek(a: number, b: number): boolean {
    const weekOf = (time: number) =>
        Math.floor((Math.floor((time + ClientDate.EightHour) / ClientDate.OneDay) + 3) / 7);
    return weekOf(a) === weekOf(b);
}

export function tomorrowZero(time: number): number {
    const today = Math.floor(time / ClientDate.OneDayMs) * ClientDate.OneDayMs;
    return today + ClientDate.OneDayMs - ClientDate.EightHourMs;
}

// ---- words that may not be said

/** Words by their characters; `laster` marks the end of a word. */
export interface WordTree {
    next: Map<string, WordTree>;
    laster?: boolean;
}

export function makeSensitiveMap(words: string[]): WordTree {
    const root: WordTree = { next: new Map() };
    for (const word of words) {
        let node = root;
        for (const unit of word.split('')) {
            let child = node.next.get(unit);
            if (!child) {
                if (node.laster) node.laster = false;
                child = { next: new Map(), laster: true };
                node.next.set(unit, child);
            }
            node = child;
        }
    }
    return root;
}

export function checkSensitiveWord(tree: WordTree, text: string, start: number) {
    let node: WordTree | undefined = tree;
    let sensitiveWord = '';
    for (let i = start; i < text.length && !node.laster; i++) {
        const child: WordTree | undefined = node.next.get(text[i]);
        if (!child) break;
        node = child;
        sensitiveWord += text[i];
    }
    return { flag: node.laster === true && sensitiveWord.length > 1, sensitiveWord };
}

export function filterSensitiveWord(text: string, tree: WordTree) {
    const plain = text.replace(/[^\u4e00-\u9fa5\dA-Za-z]/g, '');
    let result = { flag: false, sensitiveWord: '' };
    for (let i = 0; i < plain.length && !result.flag; i++) result = checkSensitiveWord(tree, plain, i);
    if (result.flag && ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log('sensitiveWord:', result.sensitiveWord);
    return result;
}

export function uuid(): string {
    return 'xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx'.replace(/[xy]/g, (place) =>
        (place === 'x' ? randomInt(0, 15) : randomInt(8, 11)).toString(16),
    );
}
