import { completeAnimation } from 'zu_gui/compile/animation';
import { type CompileArgs, compileWith } from 'zu_gui/compile/compile';
import { convertEntity, normalizText } from 'zu_gui/compile/entity';
import {
    calAttrHash,
    calJsonHash,
    calMapHash,
    calNodeHash,
    calTextHash,
    chFunc,
    foldHash,
    type HashedNode,
    hashOfJson,
} from 'zu_gui/compile/node_hash';
import { styleStr2Json } from 'zu_gui/compile/style';
import { ZUSYS } from 'zu_sys/index';
import * as hash from 'zu_utils/util/hash';
import { createBlock, createDesc, createVNode, type Descriptor, type VNode } from './vnode';
import type { Template } from './widget';

export { VARNAME } from 'zu_gui/compile/compile';
export { VALUE_REG } from 'zu_gui/compile/sections';
export { calAttrHash, calJsonHash, calMapHash, calNodeHash, calTextHash, chFunc, convertEntity, normalizText };

const MODULE = 'zu_gui/widget/tpl';

function report(...texts: unknown[]) {
    if (ZUSYS.Log.cc.error(MODULE)) ZUSYS.Log.log(...(texts as [unknown]));
}

/** Returns numbers and strings as they are, everything else as JSON. */
export function toString(value: unknown): unknown {
    if (typeof value === 'number' || typeof value === 'string') return value;
    try {
        return JSON.stringify(value);
    } catch {
        report('tpl toString fail, obj: ', value);
        return '';
    }
}

/** Adds a value to the content of a node. An object or null replaces the content, anything else is appended as text. */
export function addContent(value: unknown, desc: Descriptor) {
    if (typeof value === 'object') desc.content = value;
    else desc.content = (desc.content ?? '') + text(value);
}

type Writable = HashedNode & { desc?: Descriptor & { childHash?: number } };

/** Appends text to a "span" node and updates its hash. */
export function addText(raw: unknown, node: Writable) {
    const { desc } = node;
    if (desc?.tag !== 'span') {
        console.warn('文字应该被包含在span标签中！， text: ', raw);
        return;
    }
    desc.content = (desc.content ?? '') + normalizText(String(raw));
    node.nodeHash = foldHash(node.nodeHash, calTextHash(raw));
}

export function installText(raw: string, hash: number, node: HashedNode & { content?: string }) {
    const content = normalizText(raw);
    if (node.tag === 'span') {
        node.content = (node.content ?? '') + content;
        node.nodeHash = foldHash(node.nodeHash, hash);
    }
    return { content, nodeHash: hash, hash, str: raw };
}

export function addJson(value: unknown, { desc }: Writable) {
    if (!desc) return;
    desc.childHash = hashOfJson(value, desc.childHash);
    desc.content = value;
}

const text = (value: unknown) => (value === undefined || value === null ? '' : String(value));

/** Returns the value of a style declaration as text; undefined if the property isn't set. */
const given = (value: unknown) => (value === undefined || value === null ? undefined : String(value));

/** Returns the animations of the classes that the element has. */
const motion = (classes: string, animations: Record<string, string>) =>
    classes
        .split(/\s+/)
        .filter((name) => name in animations)
        .map((name) => animations[name])
        .join(',');

/** Adds the default values to an animation. An empty text stops the running animations. */
const animation = (value: unknown) => completeAnimation(text(value));

const reported = new Set<string>();

/** Reports an error in the code of a template, once for each line. The rest of the template is still rendered. */
function fail(error: unknown, path: string, line: number) {
    const place = `${path}:${line}`;
    if (reported.has(place)) return;
    reported.add(place);
    console.error(place, error);
}

/** Adds an item to a list. `did` identifies the item in the next render. */
function addItem(list: VNode, item: VNode, did?: unknown) {
    item.did = did;
    (list.children as VNode[]).push(item);
}

const nodes = { createDesc, createVNode, createBlock, addContent, addItem, text, given, motion, animation, fail };

/** Names and values of the parameters that generated code receives. */
const helpers = (path: string): [name: string, value: unknown][] => [
    ['_stringify', toString],
    ['_get', null],
    ['_hash', hash],
    ['_path', path],
    ['_a', convertEntity],
    ['_b', calAttrHash],
    ['_c', calTextHash],
    ['_e', addJson],
    ['_f', installText],
    ['_g', addText],
    ['_h', chFunc],
    ['_d', calJsonHash],
    ['_s', styleStr2Json],
    ['_v', nodes],
];

export const helperNames = helpers('').map(([name]) => name);

type Maker = (...values: unknown[]) => Template;

/** Creates a function from generated code that needs no nodes. */
export function toFunc(code: string, path: string) {
    try {
        return new Function('_stringify', '_get', '_path', `return${code}`)(toString, null, path);
    } catch (error) {
        report('tpl toFunc, path: ', path, code, error);
        throw error;
    }
}

export const getFunc = (path: string) => ({ exports: ZUSYS.Module.requireAsync(path) });

/** Passes the helpers to a template whose code is already a function. */
export function toFunComplete(maker: Maker, path: string): Template {
    try {
        return maker(...helpers(path).map(([, value]) => value));
    } catch (error) {
        report('tpl toFun, path: ', path, error);
        throw error;
    }
}

/** Creates the template function from generated code. */
export function toFun(code: string, path: string): Template {
    try {
        return toFunComplete(new Function(...helperNames, `return${code}`) as Maker, path);
    } catch (error) {
        report('tpl toFun, path: ', path, code, error);
        throw error;
    }
}

export const compile = <Arg>(...args: CompileArgs<Arg>) =>
    compileWith(
        (file, line, error, source) => {
            report('tpl compile function fail, file: ', file, ', line: ', line, error, source);
        },
        ...args,
    );
