import type { Module } from 'zu_sys/util/loader';
import type { Edits } from '../edits';
import type { Unused } from './unused';

// biome-ignore lint/suspicious/noExplicitAny: any function of the game can have changed
export type Code = ((...args: any[]) => unknown) & { now?: Code };
type Holder = Record<string, Code>;

/** Gives a name its new value, if there is one, and tells which it has. */
type Place = (now?: Code) => Code;

/** A function that waits for its first call is known by the one behind it. */
export const behind = (code: Code) => code.now ?? code;

/** A class keeps its functions in two places. */
const holdersOf = (value: unknown) =>
    (typeof value === 'function' ? [value.prototype, value] : [value]) as [Holder, ...Holder[]];

const functionsOf = (holder: Holder) =>
    Object.entries(Object.getOwnPropertyDescriptors(holder))
        .filter(([name, { value }]) => name !== 'constructor' && typeof value === 'function')
        .map(([name, { value }]): [name: string, code: Code] => [name, value]);

/** Stays as visible as it is: who goes through an object finds what was there before. */
const placeIn =
    (holder: Holder, name: string): Place =>
    (now = holder[name]) => {
        Object.defineProperty(holder, name, { ...Object.getOwnPropertyDescriptor(holder, name), value: now });
        return now;
    };

/** What a class does besides having functions: its constructor, and what it extends. */
const outlineOf = (value: unknown) =>
    holdersOf(value)
        .flatMap(functionsOf)
        .reduce((rest, [, code]) => rest.replace(String(code), ''), String(value))
        .replace(/\/\*.*?\*\//gs, '')
        .replace(/\s+/g, ' ');

/** What the scripts call that change a module. Whatever the running game can't take in throws. */
class LiveCode {
    constructor(private readonly unused: Unused) {}

    change(name: string) {
        this.unused.add(name);
    }

    replace(now: Code, place: Place, owner?: unknown) {
        // Nobody will use a form that is older.
        this.unused.use(behind(place()));
        this.unused.add(now, owner);
        this.watch(now, now, place);
    }

    /** Puts code where it tells of its first call: what changed with it is in use then. */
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

    /** An object or a class gets what has changed in its declaration; all that lives goes on with it. */
    refill(value: unknown, before: unknown, now: unknown) {
        const isClass = typeof value === 'function';
        if (isClass && outlineOf(before) !== outlineOf(now)) throw new Error('a class is made in another way');
        const [known, last] = [holdersOf(value), holdersOf(before)];
        for (const [i, holder] of holdersOf(now).entries()) {
            for (const [name, code] of functionsOf(holder)) {
                if (String(last[i][name]) === String(code)) continue;
                // What decorators have noted on the old one.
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

/** Registers anew what hasn't run yet, and gives the step that changes the modules that have. */
export const takeCode = (edits: Edits, unused: Unused) => {
    const running = Object.entries(edits).filter(([name]) => hasRun(name));
    const refused = running.find(([name, { script }]) => !script || !(_$zu._modules.get(name) as OpenModule).edit);
    if (refused) throw new Error(`${refused[0]} has done its work at the start`);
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
