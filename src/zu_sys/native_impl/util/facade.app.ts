import { Listeners } from 'zu_sys/native/listeners';
import { Interval } from 'zu_sys/native/util/enum';
import type { Kinds, NativeObject, Values } from '../core/service.app';

const rates = [Interval.Normal, Interval.UI, Interval.Game];

type Method = (...values: unknown[]) => void;
const methodOf = (object: NativeObject, name: string) => (object as unknown as Record<string, Method>)[name];

/**
 * Returns an asynchronous function that calls a method of the app and resolves with its answer, converted by `read`.
 */
export const methodWithReply =
    <A extends Kinds, M extends keyof A & string, T = unknown>(
        object: NativeObject & { withReply: A },
        method: M,
        read = (answer: unknown) => answer as T,
    ) =>
    async (...values: Values<A[M]>): Promise<T> => {
        await object.init();
        const answer = new Promise((resolve, reject) => methodOf(object, method)(...values, resolve, reject));
        return read(await answer);
    };

/** Returns an asynchronous function that resolves as soon as the call has been sent to the app. */
export const oneWayMethod =
    <A extends Kinds, S extends Kinds, M extends keyof (A & S) & string>(
        object: NativeObject & { withReply: A; oneWay: S },
        method: M,
    ) =>
    async (...values: Values<(A & S)[M]>): Promise<void> => {
        await object.init();
        methodOf(object, method)(...values);
    };

/**
 * Returns the listeners of an event of the app. The first one registers with the app, and all others share that
 * registration.
 */
export const listenersTo = <A extends Kinds, M extends keyof A & string, EventValues extends unknown[] = [unknown]>(
    object: NativeObject & { withReply: A },
    method: M,
    values: Values<A[M]>,
    read = (event: unknown) => [event] as unknown as EventValues,
) => {
    const start = () => methodOf(object, method)(...values, (event: unknown) => listeners.notify(...read(event)));
    const warnOpeningFailed = (reason: unknown) =>
        console.warn(`${method} - Native.${object.className}.init() - fail - `, reason);
    const listeners = new Listeners<EventValues>(() => object.whenOpen(start, warnOpeningFailed));
    return listeners;
};

/** Returns functions that add and remove listeners of a motion sensor. Each listener can choose its own rate. */
export const sensor = (object: NativeObject & { withReply: { readonly register: readonly [3] } }) => {
    const listeners = new Map(rates.map((rate) => [rate, listenersTo(object, 'register', [rate])]));
    return {
        register(listener: (state: unknown) => void, rate = Interval.Normal) {
            listeners.get(rate)?.add(listener);
        },
        unregister(listener: (state: unknown) => void) {
            for (const group of listeners.values()) group.remove(listener);
        },
    };
};
