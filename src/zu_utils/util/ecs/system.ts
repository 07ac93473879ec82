import type { Component } from './component';
import type { CreateEvent, DestroyEvent, ModifyEvent } from './notify';
import type { Class, Entity, Entitys, Multi, Single } from './stores';

/** Refers to a store: the class of a `Single`, a kind of entity, or a kind of entity and a component class. */
export type Target = Class | readonly [Class, Class<Component>];
export type StoreOf<T> = T extends readonly [Class, Class<infer C extends Component>]
    ? Multi<C>
    : T extends Class<infer S extends object>
      ? S extends Entity
          ? Entitys
          : Single<S>
      : never;
export type StoresOf<T extends readonly Target[]> = { -readonly [K in keyof T]: StoreOf<T[K]> };

// biome-ignore lint/suspicious/noExplicitAny: the arguments follow from the lists that a method declares
export type Method = ((...args: any[]) => void) & { __read__?: readonly Target[]; __write__?: readonly Target[] };

interface ListenerEntry {
    target: Target;
    fun: Method;
    propertyKey: string;
}
type ListKey = '__create_listeners__' | '__modify_listeners__' | '__destroy_listeners__';
export type SystemClass = Partial<Record<ListKey, ListenerEntry[]>>;

interface Declared<M> {
    value?: M;
}

function listen<E>(list: ListKey, target: Target) {
    return (
        proto: object,
        propertyKey: string,
        descriptor: Declared<(event: E, first: never, second: never) => void>,
    ): void => {
        const owner = proto.constructor as SystemClass;
        const inherited = (Object.getPrototypeOf(owner) as SystemClass)[list] ?? [];
        if (!Object.hasOwn(owner, list)) owner[list] = [...inherited];
        const entries = owner[list] as ListenerEntry[];
        const entry = { target, fun: descriptor.value as Method, propertyKey };
        const replaced = entries.findIndex((old) => old.propertyKey === propertyKey && inherited.includes(old));
        if (replaced < 0) entries.push(entry);
        else entries[replaced] = entry;
    };
}

export const listenCreate = (target: Target) => listen<CreateEvent>('__create_listeners__', target);
export const listenModify = (target: Target) => listen<ModifyEvent>('__modify_listeners__', target);
export const listenDestroy = (target: Target) => listen<DestroyEvent>('__destroy_listeners__', target);

type Reads<Name, R> = Name extends 'run'
    ? (reads: R, last: never) => void
    : (event: never, reads: R, last: never) => void;
type Writes<Name, W> = Name extends 'run'
    ? (first: never, writes: W) => void
    : (event: never, first: never, writes: W) => void;

/**
 * Declares the stores that a method reads. The method receives them as one list in this order. Arguments of a listener:
 * (event, reads, world or writes); of `run`: (reads, world or writes).
 */
export function read<const T extends readonly Target[]>(...targets: T) {
    return <N extends string>(_proto: object, _name: N, descriptor: Declared<Reads<N, StoresOf<T>>>): void => {
        (descriptor.value as Method).__read__ = targets;
    };
}

/** Declares the stores that a method writes. They are the last argument, after the list of reads or the world. */
export function write<const T extends readonly Target[]>(...targets: T) {
    return <N extends string>(_proto: object, _name: N, descriptor: Declared<Writes<N, StoresOf<T>>>): void => {
        (descriptor.value as Method).__write__ = targets;
    };
}
