import { ZUSYS } from 'zu_sys/index';

export * from './tool/records';
export * from './tool/sensitive_words';
export * from './tool/texts';

const MODULE = 'app_a/util/tool';

// ---- exact arithmetic

export type FloatOperator = 'add' | 'sub' | 'mul' | 'div';

/**
 * Sums, differences, products and quotients as they are on paper: 0.1 and 0.2 make 0.3. Gives nothing when it can't.
 * With `digits` the result is rounded to as many decimals.
 */
export function floatOperation(a: number, b: number, operation: FloatOperator, digits?: number | null): number {
    if (operation === 'div' && isRealNum(b) && Number(b) === 0) return refuse('error', '0不能做除数');
    if (!isRealNum(a) || !isRealNum(b) || !operation) return refuse('warn', '传入参数错误');
    // Tables hold some numbers as texts.
    const result = calculateExactly(Number(a), Number(b), operation);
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

/** Whoever reckons on with nothing gets no number either. */
function refuse(level: 'warn' | 'error', message: string): number {
    if (ZUSYS.Log.cc[level](MODULE)) ZUSYS.Log.log(message);
    return undefined as unknown as number;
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
