const KEY = '#111';
const VALUE = '#0a0';
const PLACEHOLDER = '无';

export interface Line {
    text: string;
    color: string;
}

export const read = (data: unknown) => (typeof data === 'function' ? data() : data);

/** Returns a value as JSON, or a placeholder if JSON can't represent it. */
export function textOf(value: unknown): string {
    try {
        return JSON.stringify(value) ?? PLACEHOLDER;
    } catch {
        return PLACEHOLDER;
    }
}

/** Returns a text as one line, and a record as alternating lines of keys and values. */
export function linesOf(data: unknown): Line[] {
    if (typeof data === 'string') return [{ text: data, color: VALUE }];
    return Object.entries(data ?? {}).flatMap(([key, value]) => [
        { text: key, color: KEY },
        { text: textOf(value), color: VALUE },
    ]);
}

/** Returns the keys of a record with their values, or a text as one row with an empty key. */
export const rowsOf = (data: unknown): [key: string, value: unknown][] =>
    typeof data === 'string' ? [['', data]] : Object.entries(data ?? {});
