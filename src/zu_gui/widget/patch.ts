import { camelcase } from 'zu_gui/compile/style';
import type { Element, TextElement } from 'zu_gui/engine/element';
import { ZUSYS } from 'zu_sys/index';
import { murmurhash3_32s } from 'zu_utils/util/hash';
import { paintCmd3 } from './flush';
import type { Descriptor, Styles, VNode } from './node';
import type { NodeData } from './node_data';
import { isImageNode, isInputNode, isTextNode } from './node_kind';
import { isImageProperty, resolvePath } from './style_diff';
import { equalAttr } from './virtual_attr';
import { lookup, type Widget, type WidgetEntry } from './widget';

const MODULE = 'zu_gui/widget/painter';
const { relativePath } = ZUSYS.BaseTools;

function warn(text: string) {
    if (ZUSYS.Log.cc.warn(MODULE)) ZUSYS.Log.log(text);
}

// ---- classes

/**
 * Returns the seed for the hashes of a sheet's class names. It depends on the sheet's path, so that equal names in
 * different sheets have different hashes.
 */
function seedOf(entry: WidgetEntry, css: string): number {
    entry.sheetHash ??= murmurhash3_32s(relativePath(css, entry.wPath ?? ''), 0);
    return entry.sheetHash;
}

const hashes = new Map<number, Map<string, number>>();

function hashOf(name: string, seed: number): number {
    let names = hashes.get(seed);
    if (!names) {
        names = new Map();
        hashes.set(seed, names);
    }
    let hash = names.get(name);
    if (hash === undefined) {
        hash = murmurhash3_32s(name, seed);
        names.set(name, hash);
    }
    return hash;
}

const namesIn = (text: string) => text.split(/\s+/).filter(Boolean);

/** Adds the keys of a descriptor's classes to the list. */
export function collectClasses({ class: shared, clazz }: Descriptor, widget: Widget | undefined, keys: number[]) {
    for (const one of shared ?? []) {
        if (typeof one === 'number') keys.push(one);
        else for (const name of namesIn(one)) keys.push(hashOf(name, 0));
    }
    if (!clazz) return;
    const entry = widget && lookup(widget.name);
    const css = entry?.widcfg?.css;
    if (!css) return;
    const seed = seedOf(entry, Array.isArray(css) ? css[0] : css);
    for (const name of typeof clazz === 'string' ? namesIn(clazz) : clazz) keys.push(hashOf(name, seed));
}

/**
 * Adds the classes of a descriptor, starting at `index`, and returns the next free index. Must be called between
 * `add_class_start` and `add_class_end`.
 */
export function patchElementClasses(desc: Descriptor, element: Element, node: VNode, index: number): number {
    const keys: number[] = [];
    collectClasses(desc, node.widget, keys);
    keys.forEach((key, i) => {
        element.add_class(key, index + i);
    });
    return index + keys.length;
}

/** Replaces the classes of an element. Does nothing if it already has the same ones in the same order. */
export function applyClasses(element: Element, keys: number[]) {
    const old = element.className;
    if (old.length === keys.length && old.every((key, i) => key === keys[i])) return;
    const token = element.add_class_start();
    for (let i = 0; i < keys.length; i++) element.add_class(keys[i], i);
    element.add_class_end(token);
}

/** Applies the classes of the node. If the node has no class attributes, the element keeps its classes. */
export function patchElementClass(element: Element, node: VNode) {
    const desc = node.desc!;
    if (!desc.class && !desc.clazz) return;
    const keys: number[] = [];
    collectClasses(desc, node.widget, keys);
    applyClasses(element, keys);
}

// ---- style

function isSame(old: unknown, value: unknown): boolean {
    if (old === value) return true;
    if (typeof old !== 'object' || typeof value !== 'object' || !old || !value) return false;
    if (Array.isArray(old) && Array.isArray(value) && old.length === value.length) {
        return old.every((one, i) => isSame(one, value[i]));
    }
    return Object.entries(old).every(([key, one]) => isSame(one, (value as Styles)[key]));
}

export function setOneStyle(element: Element, name: string, value: unknown) {
    element.document.applyStyle(element.style, name, value);
}

export function setStyle(element: Element, styles: Styles) {
    if (element.isDestroy) {
        warn('节点已销毁！');
        return;
    }
    for (const [name, value] of Object.entries(styles)) {
        if (value !== undefined && value !== null) setOneStyle(element, name, value);
    }
}

/**
 * Sets the properties that differ from the last pass. A property that is no longer specified stays. If several styles
 * of a pass have the same property, the first one counts: the nodes that place a widget come before the widget itself.
 */
export function patchElementStyle(
    style: Descriptor['style'],
    last: Styles | undefined,
    element: Element,
    node: VNode,
    data: NodeData,
) {
    if (Array.isArray(style)) {
        for (const one of style) patchElementStyle(one, last, element, node, data);
        return;
    }
    data.style ??= {};
    const applied = data.style;
    for (const key in style) {
        const name = camelcase(key);
        const value = style[key];
        // If the value is undefined, a later style of this pass can still set the property.
        if (value === undefined || name in applied) continue;
        applied[name] = value;
        if (last && isSame(last[name], value)) continue;
        const isPath = isImageProperty(name) && typeof value === 'string';
        setOneStyle(element, name, isPath ? resolvePath(node, value) : value);
    }
}

// ---- attributes

/** "name-end-method" calls the widget's method at the end of that animation. */
export function analyAttrAnim(element: Element, node: VNode, value: string) {
    for (const item of value.split(',')) {
        const [name, kind, method] = item.trim().split('-');
        element.style.addAnimListener(name, kind, () => node.widget?.notify(method, []));
    }
}

export function setAttrSrc(element: Element, node: VNode, value: string | undefined) {
    (element as Element & { src: string }).src = value ? resolvePath(node, value) : '';
}

const settings = new Map<string, object>();

/** Returns the settings in a text, which is parsed only once. */
function parseSettings(text: string): object {
    let parsed = settings.get(text);
    if (!parsed) {
        parsed = JSON.parse(text) as object;
        settings.set(text, parsed);
    }
    return parsed;
}

type Plugin = { mod?: string } & Record<string, unknown>;

/** Passes the node to the module that the attribute names. */
function bindPlugin(node: VNode, value: string | undefined) {
    const data = node.ext!;
    const old = data.plugin as Plugin | undefined;
    const plugin = value ? (JSON.parse(value) as Plugin) : undefined;
    data.plugin = plugin;
    const mod = plugin?.mod ?? old?.mod;
    if (!mod) return;
    globalThis._$zu?.require([resolvePath(node, mod)], (exports) =>
        exports.pluginBind?.(node.widget, node, plugin, old),
    );
}

const EVENT_SETTING = 'w-ev-';
let showWAttr = false;

/** Sets whether elements also receive the attributes that only the painter reads. */
export function setShowWAttr(show: boolean) {
    showWAttr = show;
}

function readOwnAttribute(node: VNode, name: string, value: string | undefined) {
    const data = node.ext!;
    if (name === 'w-plugin') bindPlugin(node, value);
    else if (name === 'w-props') data.propsUpdate = value === 'update';
    else if (name.startsWith(EVENT_SETTING)) {
        data.eventAttr ??= {};
        const event = name.slice(EVENT_SETTING.length);
        if (value) data.eventAttr[event] = { ...parseSettings(value) };
        else delete data.eventAttr[event];
    }
}

export function setAttr(element: Element, node: VNode, name: string, value: unknown, immediate = true) {
    if (name === 'anim') {
        if (value) analyAttrAnim(element, node, value as string);
        return;
    }
    if (name.startsWith('w_') || name[1] === '-') {
        readOwnAttribute(node, name, value as string | undefined);
        if (!showWAttr) return;
    }
    if (name === 'src' && isImageNode(node)) setAttrSrc(element, node, value as string | undefined);
    else if (name === 'value' && isInputNode(node)) {
        if (immediate) element.value = value;
        else paintCmd3(element, 'value', value);
    } else if (!immediate) paintCmd3(element, 'setAttribute', [name, value ?? undefined]);
    else if (value === undefined || value === null) element.removeAttribute(name);
    else element.setAttribute(name, value);
}

/**
 * Sets the attributes that differ from the last pass. An attribute that is no longer specified stays. `anim` and the
 * `value` of an input are always set, since a stopped animation loses its listeners and the player may have changed the
 * input. `alreadySet` contains the attributes that other nodes have just set on the same element; the last node wins.
 */
export function patchElementAttrs(element: Element, node: VNode, alreadySet?: Set<string>) {
    const { attrs } = node.desc!;
    if (!attrs) return;
    const data = node.ext!;
    const last = data.attrs;
    data.attrs = attrs;
    for (const name in attrs) {
        const isNew = !last || !(name in last) || !equalAttr(last[name], attrs[name]);
        const isLost = name === 'anim' || (name === 'value' && isInputNode(node)) || alreadySet?.has(name);
        if (!isNew && !isLost) continue;
        setAttr(element, node, name, attrs[name]);
        alreadySet?.add(name);
    }
}

export const addAttr = (node: VNode, name: string, value: unknown) => setAttr(node.realNode!, node, name, value);
export const modifyAttr = (node: VNode, name: string, value: unknown, _old?: unknown) => addAttr(node, name, value);
export const delAttr = (node: VNode, name: string) => addAttr(node, name, undefined);

type Differ = (context: unknown, key: string, old: unknown, value: unknown) => void;

/** Calls `onDifference` for every key that was added, removed or changed. Returns the number of common keys. */
export function objDiff(
    old: Styles | undefined,
    _oldCount: number,
    value: Styles | undefined,
    _count: number,
    onDifference: Differ,
    context?: unknown,
): number {
    let common = 0;
    for (const key of Object.keys(old ?? {})) {
        if (value && key in value) common++;
        if (!equalAttr(old![key], value?.[key])) onDifference(context, key, old![key], value?.[key]);
    }
    for (const key of Object.keys(value ?? {}))
        if (!old || !(key in old)) onDifference(context, key, undefined, value![key]);
    return common;
}

// ---- text

export function modifyText(node: VNode, text: unknown) {
    if (node.realNode) (node.realNode as TextElement).nodeValue = text;
    else warn('node.realNode.nodeValue error');
}

export function patchText(node: VNode, text: unknown, last: unknown) {
    if (isTextNode(node) && text !== last) modifyText(node, text);
}
