import type { ResRecord, ResRef } from 'engine/cache/res_mgr';

/** Name of a resource type. `T` is the type of its values. */
export type Kind<T> = string & { readonly __value__?: T };

export function genKey(kind: string, name: string): string {
    return `${kind}:${name}`;
}

/** A reference to a cached resource. */
export class Res<T = unknown> {
    name = '';
    type: Kind<T> = '';
    key = '';
    args: readonly unknown[] = [];
    private context?: ResRef<T>;

    create(name: string, type: Kind<T>, context?: ResRef<T>, args: readonly unknown[] = []) {
        this.name = name;
        this.type = type;
        this.key = genKey(type, name);
        this.context = context;
        this.args = args;
    }

    /** The resource itself. */
    get link(): T {
        return this.record.data;
    }

    set link(value: T) {
        this.record.data = value;
    }

    getContext(): ResRef<T> | undefined {
        return this.context;
    }

    /** Releases the reference. Further calls do nothing. */
    free() {
        this.context?.free();
        this.context = undefined;
    }

    private get record(): ResRecord<T> {
        if (!this.context) throw new Error(`resource is not held: ${this.key}`);
        return this.context.link;
    }
}
