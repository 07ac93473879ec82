import { copyView } from './util';

type Rule = '__deep_clone__' | '__any_clone__' | '__array_clone__' | '__map_clone__' | '__set_clone__';
type Default = [field: string, value: unknown];
type Values = Record<string, unknown>;

/** How the fields of a class are cloned. A subclass starts from its parent's rules and adds its own. */
type ClonedClass = Partial<Record<Rule, string[]>> & { __default_clone__?: Default[]; prototype: object };

const COPIES: Record<Rule, (value: never) => unknown> = {
    __deep_clone__: cloneObject,
    __any_clone__: cloneAny,
    __array_clone__: (value: unknown[]) => [...value],
    __map_clone__: (value: Map<unknown, unknown>) => new Map(value),
    __set_clone__: (value: Set<unknown>) => new Set(value),
};

function ownList<T>(owner: object, rule: string): T[] {
    const lists = owner as Record<string, T[]>;
    if (!Object.hasOwn(owner, rule)) lists[rule] = [...(lists[rule] ?? [])];
    return lists[rule];
}

const marker = (rule: Rule) => (proto: object, field: string) => {
    ownList<string>(proto.constructor, rule).push(field);
};

export const deepClone = marker('__deep_clone__');
export const anyClone = marker('__any_clone__');
export const arrayClone = marker('__array_clone__');
export const mapClone = marker('__map_clone__');
export const setClone = marker('__set_clone__');

/** Decorator that sets the field to this value in every clone. */
export const defaultClone = (value: unknown) => (proto: object, field: string) => {
    ownList<Default>(proto.constructor, '__default_clone__').push([field, value]);
};

/** Adds the method `clone`. Fields without a rule are read from the original until the clone sets them itself. */
export function classClone(owner: ClonedClass) {
    const copies = (Object.keys(COPIES) as Rule[]).flatMap((rule) =>
        (owner[rule] ?? []).map((field) => ({ field, copy: COPIES[rule] as (value: unknown) => unknown })),
    );
    const defaults = owner.__default_clone__ ?? [];
    Object.defineProperty(owner.prototype, 'clone', {
        configurable: true,
        writable: true,
        value(this: Values) {
            const clone: Values = Object.create(this);
            // The clone must not notify the store of the original.
            clone.__notify__ = undefined;
            for (const { field, copy } of copies) {
                if (this[field] !== undefined) clone[field] = this[field] && copy(this[field]);
            }
            for (const [field, value] of defaults) clone[field] = value;
            return clone;
        },
    });
}

export function cloneAny<T>(value: T): T {
    return typeof value === 'object' ? cloneObject(value) : value;
}

/** Copies the values if the first one is an object. Assumes that all are of the same kind. */
function cloneAll<T>(values: Iterable<T>): Iterable<T> {
    const all = [...values];
    return typeof all[0] === 'object' ? all.map(cloneAny) : all;
}

export function cloneObject<T>(value: T): T {
    if (value === null) return value;
    if (Array.isArray(value)) return [...cloneAll(value)] as T;
    if (value instanceof Map) {
        const values = [...cloneAll(value.values())];
        return new Map([...value.keys()].map((key, i) => [key, values[i]])) as T;
    }
    if (value instanceof Set) return new Set(cloneAll(value)) as T;
    if (value instanceof ArrayBuffer) return value.slice(0) as T;
    if (ArrayBuffer.isView(value)) return copyView(value);
    const { clone } = value as { clone?: () => T };
    if (typeof clone === 'function') return clone.call(value);
    const copy = Object.create(value as object);
    for (const [key, member] of Object.entries(value as object)) copy[key] = cloneAny(member);
    return copy;
}
