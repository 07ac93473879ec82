import type { GuiNode } from './node';
import { props, type Values, write } from './props';

export type Entry = readonly [name: string, values: Values];

/** Style classes of one or more documents. A class file is JSON: a list of [property, values] for each class id. */
export class Classes {
    private entries = new Map<number, Entry[]>();
    /** Default style, overridden by every class. */
    private base = new Map<string, Values>();

    add(bytes: Uint8Array) {
        for (const [id, entries] of decodeClasses(bytes)) this.entries.set(id, entries);
    }

    /** Adds every entry of the file, whatever its class id, to the default style. */
    setBase(bytes: Uint8Array) {
        for (const entries of decodeClasses(bytes).values()) {
            for (const [name, values] of entries) this.base.set(name, values);
        }
    }

    get(id: number) {
        return this.entries.get(id);
    }

    /** Applies the default style to a new node. */
    start(node: GuiNode) {
        for (const [name, values] of this.base) write(node, name, values);
    }

    /**
     * Replaces a node's classes. Later classes override earlier ones; properties set on the node itself override all.
     */
    apply(node: GuiNode, ids: readonly number[]) {
        const next = new Map<string, Values>();
        for (const id of ids) {
            for (const [name, values] of this.entries.get(id) ?? []) next.set(name, values);
        }
        for (const id of node.classes) {
            for (const [name] of this.entries.get(id) ?? []) {
                if (!next.has(name)) next.set(name, this.base.get(name) ?? props[name].init);
            }
        }
        node.classes = ids;
        for (const [name, values] of next) if (!node.own.has(name)) write(node, name, values);
    }
}

export const encodeClasses = (classes: Map<number, Entry[]>) =>
    new TextEncoder().encode(JSON.stringify(Object.fromEntries(classes)));

/** Ignores unknown properties, so that an older game can read a newer file. */
export function decodeClasses(bytes: Uint8Array): Map<number, Entry[]> {
    const file: unknown = JSON.parse(new TextDecoder().decode(bytes));
    const classes = new Map<number, Entry[]>();
    for (const [id, entries] of Object.entries(file as Record<string, unknown>)) {
        if (!Array.isArray(entries)) throw new Error(`class sheet: class ${id} is not a list`);
        const known = entries.filter(
            (entry): entry is Entry =>
                Array.isArray(entry) && Object.hasOwn(props, entry[0]) && Array.isArray(entry[1]),
        );
        classes.set(Number(id), known);
    }
    return classes;
}
