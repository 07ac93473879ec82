import { type CompileArgs, compileWith } from 'zu_gui/compile/compile';
import { convertEntity, normalizText } from 'zu_gui/compile/entity';
import { styleStr2Json } from 'zu_gui/compile/style';
import { ZUSYS } from 'zu_sys/index';
import * as hash from 'zu_utils/util/hash';
import { createBlock, createDesc, createVNode, type Descriptor, type VNode } from './vnode';
import type { Template } from './widget';

export { VARNAME } from 'zu_gui/compile/compile';
export { VALUE_REG } from 'zu_gui/compile/sections';
export { convertEntity, normalizText };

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

const text = (value: unknown) => (value === undefined || value === null ? '' : String(value));

/** The value of a style's declaration; without one nothing is set. */
const given = (value: unknown) => (value === undefined || value === null ? undefined : String(value));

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

const nodes = { createDesc, createVNode, createBlock, addContent, addItem, text, given, fail };

/** What generated code calls, by the names under which it does. */
const helpers = (path: string): [name: string, value: unknown][] => [
    ['_stringify', toString],
    ['_get', null],
    ['_hash', hash],
    ['_path', path],
    ['_a', convertEntity],
    ['_s', styleStr2Json],
    ['_v', nodes],
];

export const helperNames = helpers('').map(([name]) => name);

type Maker = (...values: unknown[]) => Template;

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
