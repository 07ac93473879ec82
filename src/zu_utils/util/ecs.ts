import type { BonBuffer } from 'zu_utils/serialization/bon';

// biome-ignore lint/suspicious/noExplicitAny: a class is told apart by what it makes, not by what its constructor takes
export type Class<T = object> = abstract new (...args: any[]) => T;

export interface CreateEvent {
    id: number;
}
export interface ModifyEvent {
    /** Nothing when a single changed. */
    id: number;
    field: string;
}
export type DestroyEvent = CreateEvent;

type Numbered = Class & { __world_eid__?: number; __world_cid__?: number };

/** The tag of every entity of the game. */
export class Entity {
    declare private readonly kind: 'entity';
}

/** Base of all stores. Listeners run inside the write, in the order in which they were added. */
export class Notify {
    createListners: ((event: CreateEvent) => void)[] = [];
    modifyListners: ((event: ModifyEvent) => void)[] = [];
    destroyListners: ((event: DestroyEvent) => void)[] = [];

    addCreateListener(listener: (event: CreateEvent) => void) {
        this.createListners.push(listener);
    }

    addModifyListener(listener: (event: ModifyEvent) => void) {
        this.modifyListners.push(listener);
    }

    addDestroyListener(listener: (event: DestroyEvent) => void) {
        this.destroyListners.push(listener);
    }

    createEvent(id: number) {
        if (this.createListners.length !== 0) emit(this.createListners, { id });
    }

    modifyEvent(id: number, field: string) {
        if (this.modifyListners.length !== 0) emit(this.modifyListners, { id, field });
    }

    destroyEvent(id: number) {
        if (this.destroyListners.length !== 0) emit(this.destroyListners, { id });
    }
}

function emit<E>(listeners: ((event: E) => void)[], event: E) {
    // The length is read in each turn: a listener that is added meanwhile hears this event too.
    for (let i = 0; i < listeners.length; i++) listeners[i](event);
}

export class Component {
    __notify__?: Notify;
    __id__?: number;

    static bonDeCode(buffer: BonBuffer): Component {
        return new Component().bonDecode(buffer);
    }

    bonEncode(buffer: BonBuffer): BonBuffer {
        return buffer;
    }

    bonDecode(_buffer: BonBuffer): this {
        return this;
    }

    recycle() {}
}

/** Makes a field tell its store of every assignment, also of one that changes nothing. */
export function writeNotify(proto: object, field: string, accessor?: PropertyDescriptor): void {
    if (!accessor) {
        defineNotifyingField(proto, field);
        return;
    }
    const { get, set } = accessor;
    if (!get || !set) throw new Error('仅定义set访问器或仅定义get访问器， 不能使用‘writeNotify’装饰器');
    accessor.set = function (this: Component, value: unknown) {
        set.call(this, value);
        this.__notify__?.modifyEvent(this.__id__ as number, field);
    };
}

function defineNotifyingField(proto: object, field: string) {
    const stored = `_${field}`;
    Object.defineProperty(proto, field, {
        configurable: true,
        enumerable: true,
        get(this: Record<string, unknown>) {
            return this[stored];
        },
        set(this: Component & Record<string, unknown>, value: unknown) {
            this[stored] = value;
            const store = this.__notify__;
            if (store !== undefined && store.modifyListners.length !== 0) {
                store.modifyEvent(this.__id__ as number, field);
            }
        },
    });
}

/** A component that is one number. Spare ones are used again. */
export class NumComponent extends Component {
    static Pool: NumComponent[] = [];
    _value = 0;

    static create(value = 0): NumComponent {
        const made = NumComponent.Pool.pop() ?? new NumComponent();
        made._value = value;
        return made;
    }

    static override bonDeCode(buffer: BonBuffer): NumComponent {
        return new NumComponent().bonDecode(buffer);
    }

    get value() {
        return this._value;
    }

    set value(value: number) {
        this._value = value;
        this.__notify__?.modifyEvent(this.__id__ as number, 'value');
    }

    override bonEncode(buffer: BonBuffer) {
        return Number.isInteger(this._value) ? buffer.writeInt(this._value) : buffer.writeF64(this._value);
    }

    override bonDecode(buffer: BonBuffer) {
        this._value = buffer.readNumber();
        return this;
    }

    clone() {
        const copy = new NumComponent();
        copy._value = this._value;
        return copy;
    }

    override recycle() {
        this._value = 0;
        NumComponent.Pool.push(this);
    }
}

type Cloneable<T> = T & { clone(): T };

function canClone<T>(value: T): value is Cloneable<T> {
    return typeof (value as { clone?: unknown } | undefined)?.clone === 'function';
}

/** The live ids of one kind of entity. */
export class Entitys extends Notify {
    data = new Set<number>();
    components: Multi<Component>[] = [];
    curIndex = 0;

    has(id: number) {
        return this.data.has(id);
    }

    register_component(store: Multi<Component>) {
        this.components.push(store);
    }

    create(): number {
        this.curIndex = this.curIndex >= 2 ** 53 ? 1 : this.curIndex + 1;
        const id = this.curIndex;
        this.data.add(id);
        this.createEvent(id);
        return id;
    }

    destroy(id: number) {
        if (!this.data.delete(id)) return;
        this.destroyEvent(id);
        for (const store of this.components) store.destroy(id)?.recycle();
        this.modifyEvent(id, 'destroyed');
    }

    clone() {
        const copy = new Entitys();
        copy.curIndex = this.curIndex;
        copy.data = new Set(this.data);
        return copy;
    }

    iter() {
        return this.data;
    }
}

/** The components of one class that belong to one kind of entity. */
export class Multi<T extends Component> extends Notify {
    data = new Map<number, T>();
    can_clone: boolean;

    constructor(
        public eTy: Class,
        public cTy: Class<T>,
        public key?: string,
    ) {
        super();
        this.can_clone = canClone(cTy.prototype);
    }

    size() {
        return this.data.size;
    }

    get(id: number): T | undefined {
        return this.data.get(id);
    }

    insert(id: number, component: T) {
        const replaces = this.data.has(id);
        this.data.set(id, component);
        component.__notify__ = this;
        component.__id__ = id;
        if (replaces) this.modifyEvent(id, '');
        else this.createEvent(id);
    }

    destroy(id: number): T | undefined {
        const component = this.data.get(id);
        if (!component) return undefined;
        this.destroyEvent(id);
        this.data.delete(id);
        component.__notify__ = undefined;
        return component;
    }

    iter() {
        return this.data;
    }

    clone() {
        const copy = new Multi<T>(this.eTy, this.cTy, this.key);
        for (const [id, component] of this.data) {
            const twin = (component as Cloneable<T>).clone();
            twin.__notify__ = copy;
            twin.__id__ = id;
            copy.data.set(id, twin);
        }
        return copy;
    }
}

/** The one instance of a class in a world. Only changes of its fields are heard. */
export class Single<T extends object> extends Notify {
    can_clone: boolean;

    constructor(
        public data: T,
        public key?: string,
    ) {
        super();
        this.can_clone = canClone(data);
        (data as { __notify__?: Notify }).__notify__ = this;
    }

    clone() {
        return new Single<T>((this.data as Cloneable<T>).clone(), this.key);
    }
}

/** What a system can name: a single, a kind of entity, or the components of a class on a kind. */
export type Target = Class | readonly [Class, Class<Component>];
export type StoreOf<T> = T extends readonly [Class, Class<infer C extends Component>]
    ? Multi<C>
    : T extends Class<infer S extends object>
      ? S extends Entity
          ? Entitys
          : Single<S>
      : never;
export type StoresOf<T extends readonly Target[]> = { -readonly [K in keyof T]: StoreOf<T[K]> };

type AnyStore = Multi<Component> | Single<object>;
// biome-ignore lint/suspicious/noExplicitAny: the arguments follow from the lists that a method declares
type Method = ((...args: any[]) => void) & { __read__?: readonly Target[]; __write__?: readonly Target[] };

interface ListenerEntry {
    target: Target;
    fun: Method;
    propertyKey: string;
}
type ListKey = '__create_listeners__' | '__modify_listeners__' | '__destroy_listeners__';
type SystemClass = Partial<Record<ListKey, ListenerEntry[]>>;

export interface System {
    run?(...args: unknown[]): void;
    setup?(world: World): void;
    clone?(): System;
}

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
 * The stores that a method reads, handed to it as one list in this order. A listener takes (event, reads, world or
 * writes), `run` takes (reads, world or writes).
 */
export function read<const T extends readonly Target[]>(...targets: T) {
    return <N extends string>(_proto: object, _name: N, descriptor: Declared<Reads<N, StoresOf<T>>>): void => {
        (descriptor.value as Method).__read__ = targets;
    };
}

/** As `read`, for the stores that a method writes: they come last, after the reads or, without any, the world. */
export function write<const T extends readonly Target[]>(...targets: T) {
    return <N extends string>(_proto: object, _name: N, descriptor: Declared<Writes<N, StoresOf<T>>>): void => {
        (descriptor.value as Method).__write__ = targets;
    };
}

export type Runner = () => void;

export interface Dispatcher {
    run(): void;
    clone(world: World): Dispatcher;
}

/** Runs systems in the order in which they were built in. */
export class SeqDispatcher implements Dispatcher {
    list: Runner[] = [];
    names: string[] = [];

    build(names: string[], world: World) {
        for (const name of names) {
            const runner = world.getRunner(name);
            if (!runner) throw new Error(`system is not exist!, name: ${name}`);
            this.list.push(runner);
            this.names.push(name);
        }
    }

    run() {
        for (const runner of this.list) runner();
    }

    clone(world: World) {
        const copy = new SeqDispatcher();
        copy.build(this.names, world);
        return copy;
    }
}

const COMPONENT_STEP = 2 ** 24;

export class World {
    static entityId = 0;
    static componentId = 0;

    data = new Map<number | Class, AnyStore>();
    key_data = new Map<string, AnyStore>();
    entity = new Map<Class, Entitys>();
    sys = new Map<string, [System, Runner | null]>();
    dispach = new Map<string, Dispatcher>();

    registerComponent<T extends Component>(kind: Class, componentClass: Class<T>, key?: string) {
        if (!Object.hasOwn(kind, '__world_eid__')) (kind as Numbered).__world_eid__ = World.entityId++;
        if (!Object.hasOwn(componentClass, '__world_cid__')) {
            (componentClass as Numbered).__world_cid__ = World.componentId;
            World.componentId += COMPONENT_STEP;
        }
        const store = new Multi<T>(kind, componentClass, key);
        this.keep(storeKey(kind, componentClass) as number, store as unknown as AnyStore, key);
        let entitys = this.entity.get(kind);
        if (!entitys) {
            entitys = new Entitys();
            this.entity.set(kind, entitys);
        }
        entitys.register_component(store as unknown as Multi<Component>);
    }

    registerSingle(instance: object, key?: string) {
        this.keep(instance.constructor as Class, new Single(instance, key), key);
    }

    registerSystem(name: string, system: object) {
        const declared = system.constructor as SystemClass;
        const { run, setup } = system as System;
        const entry: [System, Runner | null] = [system as System, null];
        this.sys.set(name, entry);
        for (const { target, fun } of declared.__create_listeners__ ?? []) {
            this.resolve(target).addCreateListener(this.bindListener(system, fun));
        }
        for (const { target, fun } of declared.__modify_listeners__ ?? []) {
            this.resolve(target).addModifyListener(this.bindListener(system, fun));
        }
        for (const { target, fun } of declared.__destroy_listeners__ ?? []) {
            this.resolve(target).addDestroyListener(this.bindListener(system, fun));
        }
        if (run) entry[1] = this.bindRunner(system, run);
        setup?.call(system, this);
    }

    createEntity(kind: Class): number {
        const entitys = this.entity.get(kind);
        if (!entitys) throw new Error(`createEntity fail, Entity is not exsit: ${kind}`);
        return entitys.create();
    }

    destroyEntity(kind: Class, id: number) {
        const entitys = this.entity.get(kind);
        if (!entitys) throw new Error(`destroyEntity fail, Entity is not exsit: ${kind}`);
        entitys.destroy(id);
    }

    fetchComponent<T extends Component>(kind: Class, componentClass: Class<T>): Multi<T> | undefined {
        const key = storeKey(kind, componentClass);
        return key === undefined ? undefined : (this.data.get(key) as unknown as Multi<T> | undefined);
    }

    fetchComponentByKey(key: string) {
        return this.key_data.get(key);
    }

    fetchByKey(key: string) {
        return this.key_data.get(key);
    }

    fetchSingle<T extends object>(single: Class<T>): Single<T> | undefined {
        return this.data.get(single) as unknown as Single<T> | undefined;
    }

    fetchEntity(kind: Class) {
        return this.entity.get(kind);
    }

    fetchSys(name: string) {
        return this.sys.get(name)?.[0] ?? null;
    }

    getRunner(name: string) {
        return this.sys.get(name)?.[1] ?? null;
    }

    addDispatcher(name: string, dispatcher: Dispatcher) {
        if (this.dispach.has(name)) console.warn(`Build dispatch repeatedly, name:${name}`);
        this.dispach.set(name, dispatcher);
    }

    removeDispatcher(name: string) {
        this.dispach.delete(name);
    }

    getDispatcher(name: string) {
        return this.dispach.get(name);
    }

    run(name: string) {
        const dispatcher = this.dispach.get(name);
        if (!dispatcher) throw new Error(`run fail, dispach is not exist, name${name}`);
        dispatcher.run();
    }

    /** As the other fetches, but a store that isn't there is an error. */
    fetchData<T extends Component>(kind: Class, componentClass: Class<T>): Multi<T>;
    fetchData<T extends Class>(singleOrKind: T): StoreOf<T>;
    fetchData(target: Class, componentClass?: Class<Component>): unknown {
        const store = componentClass
            ? this.fetchComponent(target, componentClass)
            : (this.data.get(target) ?? this.entity.get(target));
        if (!store) throw new Error('fetchData fail, 组件、单例、或实体不存在!!!');
        return store;
    }

    clone(): World {
        const copy = new World();
        const twins = new Map<AnyStore, AnyStore>();
        for (const [kind, entitys] of this.entity) {
            const twin = entitys.clone();
            copy.entity.set(kind, twin);
            for (const store of entitys.components) {
                if (!store.can_clone) continue;
                const storeTwin = store.clone();
                twins.set(store, storeTwin);
                twin.register_component(storeTwin);
            }
        }
        for (const [key, store] of this.data) {
            if (!store.can_clone) continue;
            copy.keep(key, twins.get(store) ?? store.clone(), store.key);
        }
        for (const [name, [system]] of this.sys) {
            if (system.clone) copy.registerSystem(name, system.clone());
        }
        for (const [name, dispatcher] of this.dispach) copy.dispach.set(name, dispatcher.clone(copy));
        return copy;
    }

    private keep(key: number | Class, store: AnyStore, name?: string) {
        this.data.set(key, store);
        if (name) this.key_data.set(name, store);
    }

    private resolve(target: Target): Notify {
        return Array.isArray(target)
            ? this.fetchData(target[0], target[1])
            : (this.fetchData(target as Class) as unknown as Notify);
    }

    private resolveAll(targets: readonly Target[] | undefined) {
        return targets?.map((target) => this.resolve(target));
    }

    private bindListener<E>(system: object, method: Method): (event: E) => void {
        const reads = this.resolveAll(method.__read__);
        const writes = this.resolveAll(method.__write__);
        if (!reads && !writes) return (event) => method.call(system, event, this);
        if (!writes) return (event) => method.call(system, event, reads, this);
        return (event) => method.call(system, event, reads ?? this, writes);
    }

    private bindRunner(system: object, run: Method): Runner {
        const reads = this.resolveAll(run.__read__);
        const writes = this.resolveAll(run.__write__);
        if (!reads && !writes) return () => run.call(system, this);
        return () => run.call(system, reads ?? this, writes ?? this);
    }
}

/** Added, not or-ed, so that there may be more than 256 classes of components. */
function storeKey(kind: Class, componentClass: Class): number | undefined {
    if (!Object.hasOwn(kind, '__world_eid__') || !Object.hasOwn(componentClass, '__world_cid__')) return undefined;
    return ((kind as Numbered).__world_eid__ as number) + ((componentClass as Numbered).__world_cid__ as number);
}
