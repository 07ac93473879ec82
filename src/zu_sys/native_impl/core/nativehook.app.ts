/** Callbacks of a call. With `remove`, they receive only one answer. */
export interface Callbacks {
    success?(payload: string): void;
    fail?(payload: string): void;
    error?(text: string): void;
    remove?(): void;
}

type Head = [className: string, method: string, objectId: number, callbackId: number];

/** Globals that the wrapper app defines in the page, and functions that it calls there. */
interface AppPage {
    JSBridge: { postMessage(...message: [...Head, args: string]): void };
    webkit: { messageHandlers: { Native: { postMessage(message: unknown[]): void } } };
    handle_native_message?(callbackId: number, code: number, payload: string): void;
    handle_native_throw_error?(callbackId: number, className: string, method: string, message: string): void;
}

const page = globalThis as unknown as AppPage;

export type Kind = 1 | 2 | 3 | 4;
const typeOfKind: Record<number, string> = { 1: 'number', 2: 'boolean', 3: 'string', 4: 'object' };

type Channel = (head: Head, args: unknown[]) => void;
const channels: [mark: string, Channel][] = [
    ['ZU_ANDROID', (head, args) => page.JSBridge.postMessage(...head, JSON.stringify(args))],
    ['ZU_IOS', (head, args) => page.webkit.messageHandlers.Native.postMessage([...head, ...args])],
];
let channel: Channel | undefined;

const findChannel = (): Channel => {
    if (!page.handle_native_message) {
        throw new Error(
            'handle_native_message is not defined, so the app cannot answer: does the start page clear winit? It must not.',
        );
    }
    const found = channels.find(([mark]) => navigator.userAgent.includes(mark));
    if (!found) throw new Error('this page is not shown by the wrapper app');
    return found[1];
};

const IDS_PER_PAGE = 1_000_000;

/**
 * Returns the number after which the callback ids of this page begin. Answers to the previous page can still arrive,
 * and must not match the calls of this one.
 */
const firstIdOfPage = () => {
    try {
        const pages = Number(sessionStorage.getItem('native_pages')) || 0;
        sessionStorage.setItem('native_pages', `${(pages + 1) % 1000}`);
        return pages * IDS_PER_PAGE + 1;
    } catch {
        return 1;
    }
};

const callbacksById = new Map<number, Callbacks>();
let lastId = firstIdOfPage();

const register = (callbacks?: Callbacks) => {
    if (!callbacks) return -1;
    callbacksById.set(++lastId, callbacks);
    return lastId;
};

const send: Channel = (head, args) => {
    channel ??= findChannel();
    channel(head, args);
};

const takeCallbacks = (callbackId: number) => {
    const callbacks = callbacksById.get(callbackId);
    callbacks?.remove?.();
    return callbacks;
};

const isEvent = (method: string) => /^(regist|on)/.test(method);

/** Connection to the app that shows this page. */
export const NativeHook = {
    FuntionParameNumber: 1,
    FuntionParameBoolean: 2,
    FuntionParameString: 3,
    FuntionParameAny: 4,

    /** Defines the two functions through which the app answers. */
    init() {
        page.handle_native_message = (callbackId, code, payload) => {
            const callbacks = takeCallbacks(callbackId);
            if (code === 0) callbacks?.success?.(payload);
            else callbacks?.fail?.(payload);
        };
        page.handle_native_throw_error = (callbackId, className, method, message) => {
            const text = `handle_native_throw_error, ${className}.${method} failed: ${message}`;
            const callbacks = takeCallbacks(callbackId);
            callbacks?.fail?.(text);
            callbacks?.error?.(text);
            throw new Error(text);
        };
    },

    /** Calls a method. Only methods whose names begin with "regist" or "on" can be answered more than once. */
    call(className: string, method: string, objectId: number, callbacks?: Callbacks, args: unknown[] = []) {
        const id = register(callbacks);
        if (callbacks && !isEvent(method)) callbacks.remove = () => callbacksById.delete(id);
        send([className, method, objectId, id], args);
    },

    staticCall(className: string, method = 'init', objectId = 0, callbacks?: Callbacks, args: unknown[] = []) {
        send([className, method, objectId, register(callbacks)], args);
    },

    /** Whether the arguments match their kinds. An unknown kind accepts any value. */
    checkParams(args: unknown[] = [], kinds: readonly number[]) {
        const takes = (kind: number, i: number) => !typeOfKind[kind] || typeof args[i] === typeOfKind[kind];
        const fits = args.length === kinds.length && kinds.every(takes);
        if (!fits) console.error('Native Call Param Error');
        return fits;
    },
} as const;

NativeHook.init();
