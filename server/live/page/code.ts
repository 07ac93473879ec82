import type { Module } from 'zu_sys/util/loader';
import type { Edits } from '../edits';
import type { UnusedChanges } from './unused';

// biome-ignore lint/suspicious/noExplicitAny: any function of the game can have changed
export type Code = ((...args: any[]) => unknown) & { now?: Code };
type Holder = Record<string, Code>;

/** Accesses a variable or property that holds a function: assigns a new one, if given, and returns the current one. */
type Place = (now?: Code) => Code;

/** Returns the function behind the wrapper that `watch` has put around it. */
export const behind = (code: Code) => code.now ?? code;

/** Returns the objects that hold the functions of a value. A class has two: its prototype and itself. */
const holdersOf = (value: unknown) =>
    (typeof value === 'function' ? [value.prototype, value] : [value]) as [Holder, ...Holder[]];

const functionsOf = (holder: Holder) =>
    Object.entries(Object.getOwnPropertyDescriptors(holder))
        .filter(([name, { value }]) => name !== 'constructor' && typeof value === 'function')
        .map(([name, { value }]): [name: string, code: Code] => [name, value]);

/**
 * Returns access to a function of an object. Keeps the attributes of the property, so that code that iterates over the
 * object finds the same keys.
 */
const placeIn =
    (holder: Holder, name: string): Place =>
    (now = holder[name]) => {
        Object.defineProperty(holder, name, { ...Object.getOwnPropertyDescriptor(holder, name), value: now });
        return now;
    };

/** Returns the source of a class without its methods: its constructor, accessors and base class. */
const outlineOf = (value: unknown) =>
    holdersOf(value)
        .flatMap(functionsOf)
        .reduce((rest, [, code]) => rest.replace(String(code), ''), String(value))
        .replace(/\/\*.*?\*\//gs, '')
        .replace(/\s+/g, ' ');

/** Functions for the scripts that change a module. */
class LiveCode {
    constructor(private readonly unused: UnusedChanges) {}

    change(name: string) {
        this.unused.add(name);
    }

    replace(now: Code, place: Place, owner?: unknown) {
        // The replaced function may never be called again, so it must not count as unused.
        this.unused.use(behind(place()));
        this.unused.add(now, owner);
        this.watch(now, now, place);
    }

    /** Wraps a function until its first call, which marks `change` as used. */
    watch(change: unknown, code: Code, place: Place) {
        const { unused } = this;
        const first: Code = function (this: unknown, ...args) {
            unused.use(change);
            if (place() === first) place(code);
            return code.apply(this, args);
        };
        place(Object.assign(first, code, { now: behind(code) }));
    }

    watchMembers(change: unknown, value: unknown, name: string) {
        for (const holder of holdersOf(value)) {
            for (const [key, code] of functionsOf(holder)) {
                if (String(behind(code)).includes(name)) this.watch(change, code, placeIn(holder, key));
            }
        }
    }

    /**
     * Copies the changed members into an object or a class, which stays the same object for all its users. Throws if a
     * class has changed outside its methods, for example in its constructor.
     */
    refill(value: unknown, before: unknown, now: unknown) {
        const isClass = typeof value === 'function';
        if (isClass && outlineOf(before) !== outlineOf(now))
            throw new Error('the constructor or base class of a class has changed');
        const [known, last] = [holdersOf(value), holdersOf(before)];
        for (const [i, holder] of holdersOf(now).entries()) {
            for (const [name, code] of functionsOf(holder)) {
                if (String(last[i][name]) === String(code)) continue;
                // Keeps the properties that decorators have set on the old function.
                if (Object.hasOwn(known[i], name)) Object.assign(code, behind(known[i][name]));
                else Object.defineProperty(known[i], name, Object.getOwnPropertyDescriptor(holder, name)!);
                this.replace(code, placeIn(known[i], name), isClass ? value : undefined);
            }
        }
        if (!isClass) this.unused.update(value as object, dataOf(before as object), dataOf(now as object));
    }
}

const dataOf = (value: object) =>
    Object.fromEntries(Object.entries(value).filter(([, field]) => typeof field !== 'function'));

type OpenModule = Module & { edit?: (script: string) => (live: LiveCode) => void };

const hasRun = (name: string) => {
    const module = _$zu._modules.get(name);
    return module?.isDef === true && !module.buildFunc;
};

/** Replaces modules that haven't run yet, and returns the function that changes those that have. */
export const prepareEdits = (edits: Edits, unused: UnusedChanges) => {
    const running = Object.entries(edits).filter(([name]) => hasRun(name));
    const refused = running.find(([name, { script }]) => !script || !(_$zu._modules.get(name) as OpenModule).edit);
    if (refused) throw new Error(`${refused[0]} has changed code that only runs at the start`);
    for (const [name, { whole }] of Object.entries(edits)) {
        if (!whole || hasRun(name)) continue;
        _$zu._modules.delete(name);
        new Function(whole)();
    }
    return () => {
        const live = new LiveCode(unused);
        for (const [name, { script }] of running) (_$zu._modules.get(name) as OpenModule).edit!(script!)(live);
    };
};
