/** Polyfills for features that the game and its libraries use, and that older browsers and some hosts lack. */

type List = ArrayLike<unknown>;

function at(this: List, index: number) {
    const whole = Math.trunc(index) || 0;
    return this[whole < 0 ? whole + this.length : whole];
}

function replaceAll(this: string, found: string | RegExp, text: string) {
    const pattern = typeof found === 'string' ? new RegExp(found.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&'), 'g') : found;
    return this.replace(pattern, text);
}

const hasOwn = (value: object, key: PropertyKey) => Reflect.getOwnPropertyDescriptor(value, key) !== undefined;

const queueMicrotask = (work: () => void) => {
    // Throws the exception in a task of its own, so that it is reported as uncaught.
    const fail = (error: unknown) =>
        setTimeout(() => {
            throw error;
        });
    Promise.resolve().then(work).catch(fail);
};

/** Reports a caught error like an uncaught one. */
const reportError = (error: unknown) =>
    globalThis.onerror?.(String(error), undefined, undefined, undefined, error as Error);

const fill = (target: object, functions: Record<string, unknown>) => {
    for (const [name, value] of Object.entries(functions)) {
        if ((target as typeof functions)[name]) continue;
        Object.defineProperty(target, name, { value, configurable: true, writable: true });
    }
};

fill(Object, { hasOwn });
fill(String.prototype, { at, replaceAll });
fill(Array.prototype, { at });
fill(Object.getPrototypeOf(Uint8Array.prototype), { at });
fill(globalThis, { queueMicrotask, reportError });

export {};
