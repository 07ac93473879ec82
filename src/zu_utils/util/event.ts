import { reportFailure } from './failure';
import { type AnyFunction, call, objCall } from './util';

const MODULE = 'zu_utils/util/event';

/** Return value of a handler. Undefined means OK. */
export enum HandlerResult {
    OK = 0,
    REMOVE_SELF = 1,
    BREAK_OK = 2,
    BREAK_REMOVE_SELF = 3,
}

export type Handler = AnyFunction;

/** A list of handlers, which is itself a function: calling it calls the handlers, the newest first. */
export interface HandlerList {
    (arg?: unknown): HandlerResult;
    /** Removed handlers can leave empty slots. */
    array: (Handler | undefined)[];
    count: number;
    handling: number;
    size(): number;
    add(handler: Handler): void;
    remove(handler: Handler): boolean;
    clear(): void;
}

export function createHandlerList(): HandlerList {
    const list = ((arg?: unknown) => dispatch(list, arg)) as HandlerList;
    list.array = [];
    list.count = 0;
    list.handling = 0;
    list.size = () => list.count;
    list.add = (handler) => {
        list.array.push(handler);
        list.count++;
    };
    list.remove = (handler) => {
        const slot = list.array.lastIndexOf(handler);
        if (slot < 0) return false;
        clearSlot(list, slot);
        return true;
    };
    list.clear = () => {
        // Keep the slots while the list is being called, so that it calls none of the cleared handlers.
        if (list.handling === 0) list.array = [];
        else list.array.fill(undefined);
        list.count = 0;
    };
    return list;
}

function clearSlot(list: HandlerList, slot: number) {
    list.array[slot] = undefined;
    list.count--;
}

function dispatch(list: HandlerList, arg: unknown): HandlerResult {
    const { array } = list;
    let result: unknown;
    let hasHole = false;
    list.handling++;
    for (let slot = array.length - 1; slot >= 0; slot--) {
        const handler = array[slot];
        if (!handler) {
            hasHole = true;
            continue;
        }
        result = guard(() => call(handler, arg));
        const leaves = result === HandlerResult.REMOVE_SELF || result === HandlerResult.BREAK_REMOVE_SELF;
        if (leaves && array[slot] === handler) clearSlot(list, slot);
        hasHole ||= !array[slot];
        if (result === HandlerResult.BREAK_OK || result === HandlerResult.BREAK_REMOVE_SELF) break;
    }
    list.handling--;
    if (hasHole && list.handling === 0) list.array = list.array.filter((handler) => handler);
    return (result as HandlerResult) || HandlerResult.BREAK_OK;
}

function guard<T>(action: () => T): T | undefined {
    try {
        return action();
    } catch (error) {
        reportFailure(MODULE, error);
        return undefined;
    }
}

/** Handler lists by the type of event. */
export class HandlerMap {
    map = new Map<unknown, HandlerList>();

    /** Returns false if the type has no handler list. An array is passed to the handlers as one argument. */
    notify(type: unknown, arg?: unknown): boolean {
        const list = this.map.get(type);
        if (!list) return false;
        list(Array.isArray(arg) ? [arg] : arg);
        return true;
    }

    size() {
        let size = 0;
        for (const list of this.map.values()) size += list.size();
        return size;
    }

    add(type: unknown, handler: Handler) {
        if (!type || !handler) return;
        let list = this.map.get(type);
        if (!list) {
            list = createHandlerList();
            this.map.set(type, list);
        }
        list.add(handler);
    }

    /**
     * Removes a handler. Without `handler`, removes all handlers of the type; without `type`, removes the handler from
     * all types.
     */
    remove(type: unknown, handler?: Handler): boolean {
        if (!handler) return this.map.delete(type);
        const types = type ? [type] : [...this.map.keys()];
        return types.filter((one) => this.removeFrom(one, handler)).length > 0;
    }

    clear() {
        this.map.clear();
    }

    private removeFrom(type: unknown, handler: Handler): boolean {
        const list = this.map.get(type);
        if (!list?.remove(handler)) return false;
        if (list.size() === 0) this.map.delete(type);
        return true;
    }
}

/**
 * An object with event handlers. An event calls the object's method of that name; if there is none, the added handlers;
 * if there are none, those of "*".
 */
export class HandlerTable {
    handlerMap?: HandlerMap;

    notify(type: string, arg?: unknown): unknown {
        if ((this as unknown as Record<string, unknown>)[type]) return guard(() => objCall(this, type, arg));
        const { handlerMap } = this;
        return handlerMap && (handlerMap.notify(type, arg) || handlerMap.notify('*', arg));
    }

    addHandler(type: string, handler: Handler) {
        this.handlerMap ??= new HandlerMap();
        this.handlerMap.add(type, handler);
    }

    removeHandler(type: string, handler?: Handler): boolean | undefined {
        return this.handlerMap?.remove(type, handler);
    }

    clearHandler() {
        this.handlerMap?.clear();
    }
}

/**
 * A simple list of listeners, called in the order in which they were added. Changes during a notification only affect
 * the next one.
 */
export class ListenerList<T = unknown> {
    list: readonly ((arg: T) => void)[] = [];

    notify(arg: T) {
        for (const listener of this.list) listener(arg);
    }

    size() {
        return this.list.length;
    }

    add(listener: (arg: T) => void) {
        this.list = [...this.list, listener];
    }

    remove(listener: (arg: T) => void): boolean {
        const index = this.list.indexOf(listener);
        if (index < 0) return false;
        this.list = this.list.filter((_, i) => i !== index);
        return true;
    }

    clear() {
        this.list = [];
    }
}
