import type { Component } from './ecs/component';
import type { Notify } from './ecs/notify';
import { type Class, Entitys, Multi, Single } from './ecs/stores';
import type { Method, StoreOf, SystemClass, Target } from './ecs/system';

export * from './ecs/component';
export * from './ecs/notify';
export * from './ecs/stores';
export {
    listenCreate,
    listenDestroy,
    listenModify,
    read,
    type StoreOf,
    type StoresOf,
    type Target,
    write,
} from './ecs/system';

type AnyStore = Multi<Component> | Single<object>;
type Numbered = Class & { __world_eid__?: number; __world_cid__?: number };

export interface System {
    run?(...args: unknown[]): void;
    setup?(world: World): void;
    clone?(): System;
}

export type Runner = () => void;

export interface Dispatcher {
    run(): void;
    clone(world: World): Dispatcher;
}

/** Runs systems in the order in which `build` received them. */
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
        for (const { target, fun, propertyKey } of declared.__create_listeners__ ?? []) {
            this.resolve(target).addCreateListener(this.bindListener(system, fun, propertyKey));
        }
        for (const { target, fun, propertyKey } of declared.__modify_listeners__ ?? []) {
            this.resolve(target).addModifyListener(this.bindListener(system, fun, propertyKey));
        }
        for (const { target, fun, propertyKey } of declared.__destroy_listeners__ ?? []) {
            this.resolve(target).addDestroyListener(this.bindListener(system, fun, propertyKey));
        }
        if (run) entry[1] = this.bindRunner(system as { run: Method }, run);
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

    /** Returns a store. Unlike the other fetch methods, throws if there is none. */
    fetchData<T extends Component>(kind: Class, componentClass: Class<T>): Multi<T>;
    fetchData<T extends Class>(singleOrKind: T): StoreOf<T>;
    fetchData(target: Class, componentClass?: Class<Component>): unknown {
        const store = componentClass
            ? this.fetchComponent(target, componentClass)
            : (this.data.get(target) ?? this.entity.get(target));
        if (store) return store;
        const cause = new Error(`there is no store for ${(componentClass ?? target)?.name}`);
        throw new Error('fetchData fail, 组件、单例、或实体不存在!!!', { cause });
    }

    /** Returns the only instance of a class in this world. */
    single<T extends object>(Store: Class<T>): T {
        return this.fetchData(Store).data as T;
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

    /** Looks up the method by name at each call, since it can be replaced at run time. */
    private bindListener<E>(system: object, method: Method, name: string): (event: E) => void {
        const methods = system as Record<string, Method>;
        const reads = this.resolveAll(method.__read__);
        const writes = this.resolveAll(method.__write__);
        if (!reads && !writes) return (event) => methods[name](event, this);
        if (!writes) return (event) => methods[name](event, reads, this);
        return (event) => methods[name](event, reads ?? this, writes);
    }

    private bindRunner(system: { run: Method }, { __read__, __write__ }: Method): Runner {
        const reads = this.resolveAll(__read__);
        const writes = this.resolveAll(__write__);
        if (!reads && !writes) return () => system.run(this);
        return () => system.run(reads ?? this, writes ?? this);
    }
}

/**
 * Returns the key of a component store. The ids are added instead of combined bitwise, which would allow only 256
 * component classes.
 */
function storeKey(kind: Class, componentClass: Class): number | undefined {
    if (!Object.hasOwn(kind, '__world_eid__') || !Object.hasOwn(componentClass, '__world_cid__')) return undefined;
    return ((kind as Numbered).__world_eid__ as number) + ((componentClass as Numbered).__world_cid__ as number);
}
