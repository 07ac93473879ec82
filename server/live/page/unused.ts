type Row = Record<string, unknown>;

const toComparable = (_key: string, value: unknown) => {
    if (typeof value === 'function') return String(value);
    return value instanceof Map || value instanceof Set ? [...value] : value;
};

export const isSame = (some: unknown, others: unknown) =>
    some === others || JSON.stringify(some, toComparable) === JSON.stringify(others, toComparable);

/**
 * Changes that the running game hasn't used yet. If one stays unused, the page reloads: its code or data may only be
 * read at the start.
 */
export class UnusedChanges {
    /** The class to which each change belongs, if any. */
    private readonly changes = new Map<unknown, unknown>();

    get isEmpty() {
        return this.changes.size === 0;
    }

    add(change: unknown, owner?: unknown) {
        this.changes.set(change, owner);
    }

    use(change: unknown) {
        this.changes.delete(change);
    }

    /** Classes of the unused changes; undefined stands for changes outside classes. */
    get owners() {
        return [...this.changes.values()];
    }

    /**
     * Marks changes of classes as used if `isApplied` returns true for them: no object uses their old code any more,
     * and new objects get the new code.
     */
    useOwned(isApplied: (owner: unknown, change: unknown) => boolean) {
        for (const [change, owner] of this.changes) if (owner && isApplied(owner, change)) this.changes.delete(change);
    }

    /** Writes values into an object. The first read of a written field marks the change as used. */
    write(object: object, values: object) {
        const change = {};
        this.add(change);
        for (const [field, value] of Object.entries(values)) {
            const open = { configurable: true, enumerable: true };
            const put = (now: unknown) => Object.defineProperty(object, field, { ...open, value: now, writable: true });
            const get = () => {
                this.use(change);
                put(value);
                return value;
            };
            Object.defineProperty(object, field, { ...open, get, set: put });
        }
    }

    /** Writes the fields of `now` that differ from those of `before`. */
    update(object: object, before: object, now: object) {
        for (const [field, value] of Object.entries(now)) {
            if (!isSame((before as Row)[field], value)) this.write(object, { [field]: value });
        }
    }
}
