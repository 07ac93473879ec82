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

/** Numbers and texts as they are, everything else as JSON. */
export function toString(value: unknown): unknown {
    if (typeof value === 'number' || typeof value === 'string') return value;
    try {
        return JSON.stringify(value);
    } catch {
        report('tpl toString fail, obj: ', value);
        return '';
    }
}

/** An object becomes the content, anything else is added to its text. */
export function addContent(value: unknown, desc: Descriptor) {
    if (typeof value === 'object') desc.content = value;
    else desc.content = (desc.content ?? '') + text(value);
}

type Writable = HashedNode & { desc?: Descriptor & { childHash?: number } };

/** Adds text to a span of generated code, and its hash to the node's. */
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

/** The value of a style's declaration; without one nothing is set. */
const given = (value: unknown) => (value === undefined || value === null ? undefined : String(value));

/** The animations of those classes that the element has. */
const motion = (classes: string, animations: Record<string, string>) =>
    classes
        .split(/\s+/)
        .filter((name) => name in animations)
        .map((name) => animations[name])
        .join(',');

/** An animation as its author wrote it; none stops those that play. */
const animation = (value: unknown) => completeAnimation(text(value));

const told = new Set<string>();

/** A part of a template that fails is left out. It is told of once. */
function fail(error: unknown, path: string, line: number) {
    const place = `${path}:${line}`;
    if (told.has(place)) return;
    told.add(place);
    console.error(place, error);
}

/** An item of a list, by what it is known again if the template says it. */
function addItem(list: VNode, item: VNode, did?: unknown) {
    item.did = did;
    (list.children as VNode[]).push(item);
}

const nodes = { createDesc, createVNode, createBlock, addContent, addItem, text, given, motion, animation, fail };

/** What generated code calls, by the names under which it does. */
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

/** A function of code that needs no nodes. */
export function toFunc(code: string, path: string) {
    try {
        return new Function('_stringify', '_get', '_path', `return${code}`)(toString, null, path);
    } catch (error) {
        report('tpl toFunc, path: ', path, code, error);
        throw error;
    }
}

export const getFunc = (path: string) => ({ exports: ZUSYS.Module.requireAsync(path) });

/** Binds the helpers to a template's code that is a function already. */
export function toFunComplete(maker: Maker, path: string): Template {
    try {
        return maker(...helpers(path).map(([, value]) => value));
    } catch (error) {
        report('tpl toFun, path: ', path, error);
        throw error;
    }
}

/** The template function of generated code. */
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
