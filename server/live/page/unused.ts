type Row = Record<string, unknown>;

const toComparable = (_key: string, value: unknown) => {
    if (typeof value === 'function') return String(value);
    return value instanceof Map || value instanceof Set ? [...value] : value;
};

export const isSame = (some: unknown, others: unknown) =>
    some === others || JSON.stringify(some, toComparable) === JSON.stringify(others, toComparable);

/**
 * What has changed in the running game and hasn't been looked at since. An edit is on the screen only when the game has
 * used it: whatever stays here has done its work before, and needs a new start.
 */
export class Unused {
    /** Each with the class to which it belongs. */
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

    /** The classes that wait for something; undefined stands for what belongs to none. */
    get owners() {
        return [...this.changes.values()];
    }

    /** Whoever is made from now on has the change from the start. */
    useOwned(hasNoOlder: (owner: unknown, change: unknown) => boolean) {
        for (const [change, owner] of this.changes) if (owner && hasNoOlder(owner, change)) this.changes.delete(change);
    }

    /** Writes values into an object that others hold too. The first look at one of them tells that they are in use. */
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

    /** Brings those fields in step that differ between `before` and `now`. */
    update(object: object, before: object, now: object) {
        for (const [field, value] of Object.entries(now)) {
            if (!isSame((before as Row)[field], value)) this.write(object, { [field]: value });
        }
    }
}
