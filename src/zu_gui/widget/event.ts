import type { Element } from 'zu_gui/engine/element';
import { EventTypes, type GuiEvent } from 'zu_gui/engine/event_base';
import { ZUSYS } from 'zu_sys/index';
import { HandlerResult } from 'zu_utils/util/event';
import { getValue } from 'zu_utils/util/util';
import { makeGesture } from './gesture';
import type { VNode } from './node';
import { type Handler, type ListenerRecord, type NativeListener, NodeData } from './node_data';
import type { Data, Widget } from './widget';

const MODULE = 'zu_gui/widget/event';

export const USER_EVENT_PRE = 'ev-';
export const BUBBLE_EVENT_PRE = 'on-';
export const CAPTURE_EVENT_PRE = 'cap-';
/**
 * Default minimum time between two handled taps of a node, in milliseconds. Only applied if the node has no "w-ev-"
 * attributes, and the first event that it handles is a tap.
 */
export const TapInterval = 300;
export const TapStopPropagation = false;

export {
    DblTapTime,
    LongTapTime,
    MoveLimit,
    SwipeSpeed,
    SwipeTime,
    TapTime,
} from './gesture';

const prefixes = [USER_EVENT_PRE, BUBBLE_EVENT_PRE, CAPTURE_EVENT_PRE];
export const getEventType = (name: string) => prefixes.find((prefix) => name.startsWith(prefix));

// ---- handler texts: method, method(e), method(1, 'a', e.x)

const EVENT_MARK = '$_';
/** Matches strings, and arguments that are the event or one of its fields. */
const ARGUMENTS = /"(?:[^"\\]|\\.)*"|(^|,)(\s*)e(?:\.([^\s,]+))?(?=\s*(?:,|$))/g;

interface Parsed {
    method: string;
    /** Undefined if the text has no argument list: the event is the only argument. */
    args?: unknown[];
    eventAt: number;
    field?: string;
}

export function parseHandler(text: string): Parsed {
    const trimmed = text.trim();
    const open = trimmed.indexOf('(');
    if (open < 1) return { method: trimmed, eventAt: -1 };
    const written = trimmed.slice(open + 1, -1).replace(/'/g, '"');
    let field: string | undefined;
    let isFound = false;
    const json = written.replace(ARGUMENTS, (all, before, blank, path) => {
        if (before === undefined || isFound) return all;
        isFound = true;
        field = path;
        return `${before}${blank}"${EVENT_MARK}"`;
    });
    try {
        const args = JSON.parse(`[${json}]`) as unknown[];
        return { method: trimmed.slice(0, open).trim(), args, eventAt: args.indexOf(EVENT_MARK), field };
    } catch {
        throw new Error(`parseArgs fail, args: ${written}`);
    }
}

function argumentsOf({ args, eventAt, field }: Parsed, event: unknown): unknown[] {
    if (!args) return [event];
    if (eventAt < 0) return args;
    const all = args.slice();
    all[eventAt] = field ? getValue(event, field) : event;
    return all;
}

const answers = (target: object | undefined, method: string) =>
    Boolean(target && (method in target || (target as { handlerMap?: unknown }).handlerMap));

function dispatcherOf(text: string): Handler {
    const parsed = parseHandler(text);
    const { method } = parsed;
    return (event, widget) => {
        const args = argumentsOf(parsed, event);
        if (method === '$notify') {
            notify(widget.parentNode, args[0] as string, args[1]);
            return HandlerResult.BREAK_OK;
        }
        const { forelet } = widget;
        if (!answers(widget, method) && !answers(forelet, method) && ZUSYS.Log.cc.warn(MODULE)) {
            ZUSYS.Log.log(`${widget.name} has no method "${method}"`);
        }
        return widget.notify(method, args) || forelet?.notify(method, args);
    };
}

const dispatchers = new Map<string, Handler>();

export function getUserEventListener(_name: string, text: string): Handler {
    let dispatcher = dispatchers.get(text);
    if (!dispatcher) {
        dispatcher = dispatcherOf(text);
        dispatchers.set(text, dispatcher);
    }
    return dispatcher;
}

// ---- events of elements

const dataOf = (node: VNode) => {
    node.ext ??= new NodeData();
    return node.ext;
};

/** Applies the node's settings for this type of event. Returns false if the last event was handled too recently. */
function admit(node: VNode, event: GuiEvent): boolean {
    const data = dataOf(node);
    const type = event.type ?? '';
    const interval = type === EventTypes.click ? TapInterval : 0;
    data.eventAttr ??= { [type]: { interval, stop: TapStopPropagation, nextTime: 0 } };
    const setting = data.eventAttr[type];
    if (!setting) return true;
    if (setting.stop) event.stopPropagation = true;
    if (setting.prevent) event.preventDefault?.();
    if (!setting.interval) return true;
    if (event.timeStamp < (setting.nextTime ?? 0)) {
        event.isOnlyBubble = true;
        return false;
    }
    setting.nextTime = event.timeStamp + setting.interval;
    return true;
}

export function getNativeEventListener(name: string, text: string): NativeListener {
    const handler = getUserEventListener(name, text);
    const listener: NativeListener = (event) => {
        const node = listener.vnode as VNode | undefined;
        if (!node || !admit(node, event)) return undefined;
        event.node = node;
        event.srcNode = node;
        event.widget = node.widget;
        event.srcWidget = node.widget;
        const answer = handler(event, node.widget!);
        if (answer) event.stopPropagation = true;
        return answer as never;
    };
    return listener;
}

const HASH_CHANGE = 'hashchange';
/** Fired by the page, not by an element. */
const PAGE_EVENT = CAPTURE_EVENT_PRE + HASH_CHANGE;

/** An element of the GUI or of the page. Only elements of the page support `isCapture`. */
interface Source {
    addEventListener(type: string, listener: NativeListener, isCapture?: boolean): void;
    removeEventListener(type: string, listener: NativeListener, isCapture?: boolean): void;
}

const isCapture = (name: string) => name.startsWith(CAPTURE_EVENT_PRE);

/** `type` is the event's name at the source. `name` can have a prefix, for example "on-tap" for "touchstart". */
function listen(source: Source, name: string, type: string, listener: NativeListener) {
    if (name === PAGE_EVENT) ZUSYS.event.addListener(HASH_CHANGE, listener as never);
    else source.addEventListener(type, listener, isCapture(name));
}

function unlisten(source: Source, name: string, type: string, listener: NativeListener) {
    if (name === PAGE_EVENT) ZUSYS.event.removeListener(HASH_CHANGE, listener as never);
    else source.removeEventListener(type, listener, isCapture(name));
}

/** Binds an event of the node's element and records the listener in `data`. */
export function addNativeEventListener2(
    node: VNode,
    element: Element,
    name: string,
    type: string,
    text: string | undefined,
    data: NodeData,
) {
    if (!text) return;
    const listener = getNativeEventListener(name, text);
    listener.vnode = node;
    listen(element, name, type, listener);
    data.nativeEventList.push({ type, listener, handler: listener });
}

export function removeListeners(element: Element, data: NodeData) {
    for (const { type, listener } of data.nativeEventList) unlisten(element, type, type, listener);
    data.nativeEventList = [];
}

// ---- events of widgets

export function addUserEventListener(node: VNode, _name: string, type: string, text: string | undefined) {
    const data = dataOf(node);
    if (text) {
        data.eventMap ??= new Map();
        data.eventMap.set(type, getUserEventListener(type, text));
    } else data.eventMap?.delete(type);
}

/** Fires a widget event. It bubbles up from the node until a handler returns BREAK_OK. */
export function notify(node: VNode | null | undefined, type: string, data?: Data) {
    const isObject = (typeof data === 'object' && data !== null) || typeof data === 'function';
    const event = isObject ? data : data === undefined ? {} : undefined;
    if (event) Object.assign(event, { type, srcNode: node, srcWidget: node?.widget });
    for (let at = node; at; at = at.parent) {
        const handler = at.ext?.eventMap?.get(type);
        if (!handler) continue;
        if (event) Object.assign(event, { node: at, widget: at.widget });
        if (handler(event ?? data, at.widget as Widget) === HandlerResult.BREAK_OK) return;
    }
}

// ---- events with a prefix, gestures among them

/** Binds an event such as "on-tap". Replaces the node's previous listener for this name. */
export function addNativeEventListener(node: VNode, element: Source, name: string, prefix: string, text?: string) {
    const data = dataOf(node);
    data.nativeEventMap ??= new Map();
    const old = data.nativeEventMap.get(name);
    for (const one of old ? [old, ...(old.listeners ?? [])] : []) unlisten(element, name, one.type, one.listener);
    data.nativeEventMap.delete(name);
    if (!text) return;
    const type = name.slice(prefix.length);
    const handler = getNativeEventListener(name, text);
    handler.vnode = node;
    const record: ListenerRecord = makeGesture(type, handler) ?? { type, listener: handler, handler };
    for (const one of [record, ...(record.listeners ?? [])]) listen(element, name, one.type, one.listener);
    data.nativeEventMap.set(name, record);
}

/** Makes the listeners in a node's `nativeEventMap` use the node that replaces it. */
export function rebindEventMap(old: VNode, node: VNode) {
    for (const { handler } of old.ext?.nativeEventMap?.values() ?? []) (handler as NativeListener).vnode = node;
}
