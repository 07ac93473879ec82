/** A cached value and the function that frees it. */
export interface ResRecord<T = unknown> {
    data: T;
    destroy(): void;
}

interface Entry {
    key: number;
    cost: number;
    record: ResRecord;
    references: number;
    /** Time in seconds at which `collect` first found the entry unused; -1 before. */
    idleSince: number;
}

class Group {
    entries = new Map<number, Entry>();
    /** Entries without a reference, the longest unused one first. */
    idle = new Set<Entry>();
    size = 0;

    constructor(
        readonly min: number,
        readonly max: number,
        readonly timeout: number,
    ) {}
}

/**
 * Cache with reference counting. An unreferenced resource stays until a size limit or its group's timeout is exceeded.
 */
export class ResMgr {
    private readonly groups = new Map<number, Group>();
    private size = 0;

    constructor(readonly capacity: number) {}

    /** `min` and `max` are in bytes, `timeout` in seconds. */
    register(group: number, min: number, max: number, timeout: number) {
        this.groups.set(group, new Group(min, max, timeout));
    }

    /** Returns a new reference to a cached resource, which the caller must free. */
    get<T = unknown>(group: number, key: number): ResRef<T> | undefined {
        const held = this.group(group);
        const entry = held.entries.get(key);
        return entry && new ResRef<T>(this, held, entry);
    }

    /** Adds a resource and returns the first reference to it. Throws if the key is taken, so call `get` first. */
    create<T>(group: number, key: number, cost: number, record: ResRecord<T>): ResRef<T> {
        const held = this.group(group);
        if (held.entries.has(key)) throw new Error(`resource exists, group: ${group}, key: ${key}`);
        const entry: Entry = { key, cost, record, references: 0, idleSince: -1 };
        held.entries.set(key, entry);
        held.size += cost;
        this.size += cost;
        const first = new ResRef<T>(this, held, entry);
        this.shrink(held, held.max);
        this.shrinkToCapacity();
        return first;
    }

    /** Destroys unreferenced resources while their group is larger than its minimum, and those unused for too long. */
    collect(seconds: number) {
        for (const group of this.groups.values()) {
            this.shrink(group, group.min);
            for (const entry of group.idle) {
                if (entry.idleSince < 0) entry.idleSince = seconds;
                else if (seconds - entry.idleSince >= group.timeout) this.drop(group, entry);
            }
        }
        this.shrinkToCapacity();
    }

    /** Returns the entries, limits and size of a group. */
    list(id: number) {
        const { entries, min, max, size } = this.group(id);
        return { entries: [...entries.values()], min, max, size };
    }

    hold(group: Group, entry: Entry) {
        if (entry.references++ === 0) group.idle.delete(entry);
    }

    release(group: Group, entry: Entry) {
        if (--entry.references !== 0) return;
        entry.idleSince = -1;
        group.idle.add(entry);
        this.shrink(group, group.max);
    }

    private group(id: number): Group {
        const group = this.groups.get(id);
        if (!group) throw new Error(`resource group is not registered: ${id}`);
        return group;
    }

    private shrink(group: Group, limit: number) {
        for (const entry of group.idle) {
            if (group.size <= limit) return;
            this.drop(group, entry);
        }
    }

    private shrinkToCapacity() {
        for (const group of this.groups.values()) {
            if (this.size <= this.capacity) return;
            this.shrink(group, group.size - (this.size - this.capacity));
        }
    }

    private drop(group: Group, entry: Entry) {
        group.idle.delete(entry);
        group.entries.delete(entry.key);
        group.size -= entry.cost;
        this.size -= entry.cost;
        entry.record.destroy();
    }
}

/** A counted reference to a cached resource. */
export class ResRef<T = unknown> {
    private held = true;

    constructor(
        private readonly mgr: ResMgr,
        private readonly group: Group,
        private readonly entry: Entry,
    ) {
        mgr.hold(group, entry);
    }

    get link(): ResRecord<T> {
        return this.entry.record as ResRecord<T>;
    }

    set link(record: ResRecord<T>) {
        this.entry.record = record;
    }

    /** Releases the reference. Further calls do nothing. */
    free() {
        if (!this.held) return;
        this.held = false;
        this.mgr.release(this.group, this.entry);
    }
}
