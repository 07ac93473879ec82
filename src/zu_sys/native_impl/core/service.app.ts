import * as Log from 'zu_sys/util/log';
import { type Callbacks, type Kind, NativeHook } from './nativehook.app';

const name = 'zu_sys/native_impl/core/service';

/** Method names with the kinds of their arguments. */
export type Kinds = Record<string, readonly Kind[]>;

type Value = { 1: number; 2: boolean; 3: string; 4: object | null };
export type Values<K extends readonly Kind[]> = { -readonly [I in keyof K]: Value[K[I]] };

/** Receives the elements of an answer as arguments. */
type Success = (...answer: unknown[]) => void;
type Fail = (reason: string) => void;

type MethodsWithReply<A extends Kinds> = {
    -readonly [M in keyof A]: (...values: [...Values<A[M]>, success?: Success, fail?: Fail]) => void;
};
type OneWayMethods<S extends Kinds> = { [M in keyof S]: (...values: Values<S[M]>) => void };

/** The methods in `withReply` return a result or report events; those in `oneWay` don't. */
export type Service<A extends Kinds, S extends Kinds> = NativeObject & {
    withReply: A;
    oneWay: S;
} & MethodsWithReply<A> &
    OneWayMethods<S>;

const readAnswer = (payload: string): unknown[] => {
    const answer: unknown = JSON.parse(payload);
    if (!Array.isArray(answer)) throw new Error('the answer of the app is not a list');
    return answer;
};

/** Callbacks for the app's answer. If it can't be read, `fail` is called and the error is also thrown to the app. */
const handlers = (success?: Success, fail?: Fail): Callbacks => ({
    success(payload) {
        let answer: unknown[];
        try {
            answer = readAnswer(payload);
        } catch (error) {
            fail?.(String(error));
            throw error;
        }
        success?.(...answer);
    },
    fail,
});

const send = (object: NativeObject, method: string, kinds: readonly Kind[], args: unknown[], callbacks?: Callbacks) => {
    const { className, uniqueID } = object;
    // The warning about life-cycle listeners calls the app "APP".
    if (uniqueID === undefined) console.warn(`${method.endsWith('AppLifeListener') ? 'APP' : className} 未初始化`);
    else if (NativeHook.checkParams(args, kinds)) NativeHook.call(className, method, uniqueID, callbacks, args);
};

/** An object in the app. Its methods exist from the start, but only work once `init` has resolved. */
export class NativeObject {
    promise?: Promise<void>;
    uniqueID?: number;
    private readonly pending: (() => void)[] = [];

    constructor(
        readonly className: string,
        readonly withReply: Kinds,
        readonly oneWay: Kinds,
    ) {
        const methods = this as unknown as Record<string, (...values: unknown[]) => void>;
        for (const [method, kinds] of Object.entries(withReply)) {
            methods[method] = (...values) => {
                const [success, fail] = values.splice(kinds.length) as [Success?, Fail?];
                send(this, method, kinds, values, handlers(success, fail));
            };
        }
        for (const [method, kinds] of Object.entries(oneWay)) {
            methods[method] = (...values) => send(this, method, kinds, values);
        }
    }

    /** Requests the object from the app, once. If the app refuses it, the next call tries again. */
    init(): Promise<void> {
        if (this.promise) return this.promise;
        let open!: () => void;
        let reject!: (reason: unknown) => void;
        const promise = new Promise<void>((...settle) => {
            [open, reject] = settle;
        });
        this.promise = promise;
        const rejectOpening = (reason: unknown) => {
            console.warn(`${this.className} cannot be opened:`, reason);
            reject(reason);
        };
        const fail = (reason: string) => {
            this.promise = undefined;
            rejectOpening(reason);
        };
        const success = (id: unknown) => {
            if (typeof id !== 'number') return fail('the app gave no object');
            this.uniqueID = id;
            open();
            for (const action of this.pending.splice(0)) action();
        };
        if (Log.cc.info(name)) Log.log('call Init - ', this.className);
        try {
            NativeHook.call(this.className, 'init', 0, handlers(success, fail));
        } catch (error) {
            rejectOpening(error);
        }
        return promise;
    }

    /** Calls `action` as soon as the object is open, even if only a later `init` opens it. */
    whenOpen(action: () => void, onRefusal: (reason: unknown) => void = () => {}) {
        if (this.uniqueID !== undefined) return action();
        this.pending.push(action);
        this.init().catch(onRefusal);
    }

    /** Closes the object for the rest of the run. */
    close() {
        if (this.uniqueID === undefined) return;
        const fail = (reason: string) => console.warn(`${this.className} cannot be closed:`, reason);
        NativeHook.call(this.className, 'close', this.uniqueID, { fail });
        this.uniqueID = undefined;
    }
}

/** Returns a service that exists once in the app. */
export const service = <const A extends Kinds, const S extends Kinds>(className: string, withReply: A, oneWay: S) =>
    new NativeObject(className, withReply, oneWay) as Service<A, S>;

/**
 * An object of which the app can have several. Requested from the app by the constructor. After `close`, `init`
 * rejects.
 */
class OwnedObject extends NativeObject {
    isClosed = false;
    /** Kinds of the arguments of all methods. */
    readonly paramCfg: Kinds;

    constructor(className: string, withReply: Kinds, oneWay: Kinds) {
        super(className, withReply, oneWay);
        this.paramCfg = { ...withReply, ...oneWay };
        this.init().catch(() => {});
    }

    error(text: string): never {
        throw new Error(text);
    }

    fail(text: string) {
        console.warn(text);
    }

    override close() {
        this.isClosed ||= this.uniqueID !== undefined;
        super.close();
        this.promise = Promise.reject('Has Closed.');
        this.promise.catch(() => {});
    }

    dispose() {
        this.close();
    }
}

/** Returns a class whose instances are separate objects in the app. */
export const ownedService = <const A extends Kinds, const S extends Kinds>(
    className: string,
    withReply: A,
    oneWay: S,
) =>
    class extends OwnedObject {
        constructor() {
            super(className, withReply, oneWay);
        }
    } as unknown as new () => OwnedObject & Service<A, S>;
