const KEY = '#111';
const VALUE = '#0a0';
const NOTHING = '无';

export interface Line {
    text: string;
    color: string;
}

export const read = (data: unknown) => (typeof data === 'function' ? data() : data);

/** A value as it is shown; some can't be written down. */
export function textOf(value: unknown): string {
    try {
        return JSON.stringify(value) ?? NOTHING;
    } catch {
        return NOTHING;
    }
}

/** A text as one line, a record with its keys and values in turn. */
export function linesOf(data: unknown): Line[] {
    if (typeof data === 'string') return [{ text: data, color: VALUE }];
    return Object.entries(data ?? {}).flatMap(([key, value]) => [
        { text: key, color: KEY },
        { text: textOf(value), color: VALUE },
    ]);
}

/** The keys of a record with their values. */
export const rowsOf = (data: unknown): [key: string, value: unknown][] =>
    typeof data === 'string' ? [['', data]] : Object.entries(data ?? {});
