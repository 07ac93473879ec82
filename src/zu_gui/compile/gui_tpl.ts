/*
 * Turns the source of a template into a callable function and supplies the helpers that this
 * function calls. `toFun` evaluates the source with the helpers as parameters; when the result
 * runs, they add texts and JSON values to nodes and update the hashes of these nodes along the
 * way.
 */
import { ZUSYS } from 'zu_sys/index';
import * as hash from 'zu_utils/util/hash';
import { type CompileArgs, compileWith } from './compile';
import { convertEntity, normalizText } from './entity';
import { calAttrHash, calJsonHash, calTextHash, chFunc, foldHash, type HashedNode, hashOfJson } from './node_hash';
import { styleStr2Json } from './style';

// Template compiler for flat nodes, which have no descriptors. Doesn't report mistakes.

export { VARNAME } from './compile';
export { calAttrHash, calJsonHash, calNodeHash, calTextHash, chFunc } from './node_hash';
export { VALUE_REG } from './sections';
export { convertEntity };

export const level = ZUSYS.Log.logLevel;

type FlatText = { text: string; hash: number; str: string; hasChild?: undefined };
type FlatNode = Omit<HashedNode, 'children'> & {
    text?: string;
    child?: unknown;
    childHas?: boolean;
    children?: (FlatNode | (FlatText & { childHas: number }))[];
};

export const compile = <Arg>(...args: CompileArgs<Arg>) => compileWith(() => {}, ...args);

/**
 * Numbers and strings pass unchanged. Undefined stays undefined, since `JSON.stringify` returns
 * that, and a value with a cycle gives "".
 */
export function toString(value: unknown): unknown {
    if (typeof value === 'number' || typeof value === 'string') return value;
    try {
        return JSON.stringify(value);
    } catch {
        return '';
    }
}

function appendText(node: FlatNode, text: string, textHash: number) {
    node.text = (node.text ?? '') + text;
    node.textHash = foldHash(node.textHash, textHash);
}

/**
 * The hash is taken from the string before its entities are replaced. A span collects its texts in
 * itself; other nodes get a child, whose `childHas` holds the hash and not a flag.
 */
export function addText(raw: unknown, node: FlatNode) {
    const str = String(raw);
    const text = normalizText(str);
    const textHash = calTextHash(str);
    if (node.tag === 'span') appendText(node, text, textHash);
    else {
        node.children ??= [];
        node.children.push({ text, str: text, childHas: textHash, hash: textHash, hasChild: undefined });
    }
}

/**
 * Returns nothing for a span, which has absorbed the text. Otherwise the caller receives the text
 * node and has to place it.
 */
export function installText(raw: string, textHash: number, node: FlatNode) {
    const text = normalizText(raw);
    if (node.tag === 'span') appendText(node, text, textHash);
    return { text, childHash: textHash, hash: textHash, str: raw, hasChild: undefined };
}

/**
 * The flag is set even if the value is null or undefined. A second call replaces the value, but
 * its hash starts from the previous one.
 */
export function addJson(value: unknown, node: FlatNode) {
    node.childHash = hashOfJson(value, node.childHash);
    node.child = value;
    node.childHas = true;
}

type Maker<T> = (...values: unknown[]) => T;
/**
 * Must match the arguments in `toFunComplete` one by one: `_a` is `convertEntity`, `_s` is
 * `styleStr2Json`. Note that `_d` comes after `_h`.
 */
const names = ['_stringify', '_get', '_hash', '_path', '_a', '_b', '_c', '_e', '_f', '_g', '_h', '_d', '_s'];

export const toFunComplete = <T>(make: Maker<T>, path: string): T =>
    make(
        ...[toString, null, hash, path, convertEntity, calAttrHash, calTextHash],
        ...[addJson, installText, addText, chFunc, calJsonHash, styleStr2Json],
    );

/**
 * The code must not begin with a line break: JavaScript would end the statement after `return`,
 * and the result would be undefined.
 */
export const toFun = <T>(code: string, path: string): T =>
    toFunComplete(new Function(...names, `return${code}`) as Maker<T>, path);

export const toFunc = (code: string, path: string) =>
    new Function('_stringify', '_get', '_path', `return${code}`)(toString, null, path);

export const getFunc = (path: string) => ({ exports: ZUSYS.Module.requireSync(path) });
