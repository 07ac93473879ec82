import { ZUSYS } from 'zu_sys/index';

export * from './tool/records';
export * from './tool/sensitive_words';
export * from './tool/texts';

const MODULE = 'app_a/util/tool';

// ---- decimal arithmetic

export type FloatOperator = 'add' | 'sub' | 'mul' | 'div';

/**
 * Decimal arithmetic: 0.1 + 0.2 is 0.3. Quotients can still have floating-point errors. Returns undefined if `a` or
 * `b` isn't numeric, or if the divisor is 0. The result is rounded to `digits` decimals, unless that is 0 or missing.
 */
export function floatOperation(a: number, b: number, operation: FloatOperator, digits?: number | null): number {
    if (operation === 'div' && isRealNum(b) && Number(b) === 0) return logInvalid('error', '0不能做除数');
    if (!isRealNum(a) || !isRealNum(b) || !operation) return logInvalid('warn', '传入参数错误');
    // The arguments can be numeric texts.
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

/** Logs the message and returns undefined, so that further calculations don't give a number either. */
function logInvalid(level: 'warn' | 'error', message: string): number {
    if (ZUSYS.Log.cc[level](MODULE)) ZUSYS.Log.log(message);
    return undefined as unknown as number;
}

/** Multiplies by 10 ** `decimals`. The exact product is an integer, so rounding removes floating-point errors. */
function shift(value: number, decimals: number): number {
    return decimals === 0 ? value : Math.round(value * 10 ** decimals);
}

function countDecimals(value: number): number {
    if (Number.isInteger(value)) return 0;
    // Checks for one or two decimals first, since converting to a text takes much longer.
    if (Math.round(value * 10) / 10 === value) return 1;
    if (Math.round(value * 100) / 100 === value) return 2;
    const [digits, exponent = '0'] = String(value).split('e');
    const decimals = (digits.split('.')[1] ?? '').length;
    return Math.max(decimals - Number(exponent), 0);
}

/** Rounds like `toFixed`: 1.005 is stored as a slightly smaller number, so it becomes 1 with two digits. */
function fixed(value: number, digits: number): number {
    return countDecimals(value) <= digits ? value : Number(value.toFixed(digits));
}

// ---- types of values

/** Returns the type of a value, such as "Array", "Map", "Number" or "Null". */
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

/** Whether a value can be converted to a number. Null and the empty text don't count. */
export function isRealNum(value: unknown): boolean {
    return value !== '' && value !== null && value !== undefined && !Number.isNaN(Number(value));
}
