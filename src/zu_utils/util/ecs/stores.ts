import type { Component } from './component';
import { Notify } from './notify';

// biome-ignore lint/suspicious/noExplicitAny: only the type of the instances matters, not the constructor's parameters
export type Class<T = object> = abstract new (...args: any[]) => T;

/** Kind of all entities of the game. */
export class Entity {
    declare private readonly kind: 'entity';
}

type Cloneable<T> = T & { clone(): T };

function canClone<T>(value: T): value is Cloneable<T> {
    return typeof (value as { clone?: unknown } | undefined)?.clone === 'function';
}

/** Ids of all existing entities of one kind. */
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

/** Store of a class that has one instance per world. Only notifies of changes to fields. */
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
