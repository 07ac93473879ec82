/*
 * Evaluates small conditions directly while reading them, without building a syntax tree. The
 * functions share one `State` and cut what they have read from the start of its text, so they must
 * run in text order, and an error shows the text that is left.
 */
import { getValue } from 'zu_utils/util/util';

type State = { str: string };

/**
 * Patterns must start with ^, because the match is removed by its length from the start.
 */
const take = (state: State, pattern: RegExp): string | undefined => {
    const found = pattern.exec(state.str)?.[0];
    if (found !== undefined) state.str = state.str.slice(found.length).trimStart();
    return found;
};

function fail(state: State): never {
    throw new Error(`parse error, invalid pattern:${state.str}`);
}

function parseValue(state: State, data: object): unknown {
    const path = take(state, /^\$[\w.]+/);
    if (path) return getValue(data, path.slice(1));
    // A bare word is a string, even `true`, and comparisons are strict: `$a = true` fails for the
    // boolean true.
    const word = take(state, /^[a-zA-Z][\w.]*/);
    if (word) return word;
    const number = take(state, /^[\d.]+/);
    return number === undefined ? fail(state) : Number(number);
}

function parseComparison(state: State, data: object): boolean {
    const value = parseValue(state, data);
    if (take(state, /^!=/)) return value !== parseValue(state, data);
    if (take(state, /^=/)) return value === parseValue(state, data);
    if (!/^[),]/.test(state.str)) fail(state);
    // 0, null and an empty string count as true here.
    return value !== false && value !== undefined;
}

/** Reads every operand, even if the result is already known. */
function parseOperands(state: State, data: object): boolean[] {
    const results = [parseMatch(state, data)];
    while (take(state, /^,/)) results.push(parseMatch(state, data));
    if (!take(state, /^\)/)) fail(state);
    return results;
}

/** Evaluates one expression and removes it from the start of the text. */
export function parseMatch(state: State, data: object): boolean {
    if (take(state, /^and\(/)) return parseOperands(state, data).every(Boolean);
    if (take(state, /^or\(/)) return parseOperands(state, data).some(Boolean);
    // Only the first operand counts for `not` and plain brackets.
    if (take(state, /^not\(/)) return !parseOperands(state, data)[0];
    if (take(state, /^\(/)) return parseOperands(state, data)[0];
    return parseComparison(state, data);
}

/** Evaluates an expression such as and($a, or(not($b.c), $d = 2)) with this data. */
export const flagMatch = (expression: string, data: object) => parseMatch({ str: expression.trim() }, data);
