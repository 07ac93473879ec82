import * as Log from 'zu_sys/util/log';
import { type Callbacks, type Kind, NativeHook } from './nativehook.app';

const name = 'zu_sys/native_impl/core/service';

/** Method names with the kinds of their arguments. */
export type Kinds = Record<string, readonly Kind[]>;

type Value = { 1: number; 2: boolean; 3: string; 4: object | null };
export type Values<K extends readonly Kind[]> = { -readonly [I in keyof K]: Value[K[I]] };

/** Gets the elements of an answer. */
type Success = (...answer: unknown[]) => void;
type Fail = (reason: string) => void;

type MethodsWithReply<A extends Kinds> = {
    -readonly [M in keyof A]: (...values: [...Values<A[M]>, success?: Success, fail?: Fail]) => void;
};
type OneWayMethods<S extends Kinds> = { [M in keyof S]: (...values: Values<S[M]>) => void };

/** The methods in `withReply` are answered, or tell of events; those in `oneWay` aren't. */
export type Service<A extends Kinds, S extends Kinds> = NativeObject & {
    withReply: A;
    oneWay: S;
} & MethodsWithReply<A> &
    OneWayMethods<S>;

const readAnswer = (payload: string): unknown[] => {
    const answer: unknown = JSON.parse(payload);
    if (!Array.isArray(answer)) throw new Error('an answer of the app is no list');
    return answer;
};

/** An answer that can't be read is a failure to both sides. */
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
    // Where it is told of its life the app has another name.
    if (uniqueID === undefined) console.warn(`${method.endsWith('AppLifeListener') ? 'APP' : className} 未初始化`);
    else if (NativeHook.checkParams(args, kinds)) NativeHook.call(className, method, uniqueID, callbacks, args);
};

/** An object of the app. Its methods are there from the start, and reach it once `init` has settled. */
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

    /** Asks the app for the object, once; after a refusal the next call asks again. */
    init(): Promise<void> {
        if (this.promise) return this.promise;
        let open!: () => void;
        let reject!: (reason: unknown) => void;
        const promise = new Promise<void>((...settle) => {
            [open, reject] = settle;
        });
        this.promise = promise;
        const refuse = (reason: unknown) => {
            console.warn(`${this.className} cannot be opened:`, reason);
            reject(reason);
        };
        const fail = (reason: string) => {
            this.promise = undefined;
            refuse(reason);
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
            refuse(error);
        }
        return promise;
    }

    /** Does something as soon as the object is there. If the app refuses it now, a later `init` may bring it. */
    whenOpen(action: () => void, onRefusal: (reason: unknown) => void = () => {}) {
        if (this.uniqueID !== undefined) return action();
        this.pending.push(action);
        this.init().catch(onRefusal);
    }

    /** For the rest of the run. */
    close() {
        if (this.uniqueID === undefined) return;
        const fail = (reason: string) => console.warn(`${this.className} cannot be closed:`, reason);
        NativeHook.call(this.className, 'close', this.uniqueID, { fail });
        this.uniqueID = undefined;
    }
}

/** A service of which the app has one object. */
export const service = <const A extends Kinds, const S extends Kinds>(className: string, withReply: A, oneWay: S) =>
    new NativeObject(className, withReply, oneWay) as Service<A, S>;

/** One of several objects of a kind. It opens at once, and when it has been closed every wait for it fails. */
class OwnedObject extends NativeObject {
    isClosed = false;
    /** The kinds of every method's arguments. */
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

/** The class of such objects. */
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
