/** What the cache holds: a value and the way to get rid of it. */
export interface ResRecord<T = unknown> {
    data: T;
    destroy(): void;
}

interface Entry {
    key: number;
    cost: number;
    record: ResRecord;
    references: number;
    /** When a collection first found it unused, in seconds; below 0 before. */
    idleSince: number;
}

class Group {
    entries = new Map<number, Entry>();
    /** Those without a reference, the one unused for longest first. */
    idle = new Set<Entry>();
    size = 0;

    constructor(
        readonly min: number,
        readonly max: number,
        readonly timeout: number,
    ) {}
}

/** Keeps a resource while it is held. What nobody holds stays as long as there is room and time for it. */
export class ResMgr {
    private readonly groups = new Map<number, Group>();
    private size = 0;

    constructor(readonly capacity: number) {}

    /** Limits in bytes and seconds. */
    register(group: number, min: number, max: number, timeout: number) {
        this.groups.set(group, new Group(min, max, timeout));
    }

    /** A new reference to what is cached under the key. */
    get<T = unknown>(group: number, key: number): ResRef<T> | undefined {
        const held = this.group(group);
        const entry = held.entries.get(key);
        return entry && new ResRef<T>(this, held, entry);
    }

    /** Enters a resource and gives the first reference. The key must be free: ask `get` before. */
    create<T>(group: number, key: number, cost: number, record: ResRecord<T>): ResRef<T> {
        const held = this.group(group);
        if (held.entries.has(key)) throw new Error(`resource exists, group: ${group}, key: ${key}`);
        const entry: Entry = { key, cost, record, references: 0, idleSince: -1 };
        held.entries.set(key, entry);
        held.size += cost;
        this.size += cost;
        const first = new ResRef<T>(this, held, entry);
        this.shrink(held, held.max);
        this.keepTotal();
        return first;
    }

    /** Drops what nobody holds: the surplus over a group's minimum, and what has been idle for too long. */
    collect(seconds: number) {
        for (const group of this.groups.values()) {
            this.shrink(group, group.min);
            for (const entry of group.idle) {
                if (entry.idleSince < 0) entry.idleSince = seconds;
                else if (seconds - entry.idleSince >= group.timeout) this.drop(group, entry);
            }
        }
        this.keepTotal();
    }

    /** What a group holds, and its limits. */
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

    private keepTotal() {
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

/** One hold on a cached resource. */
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

    /** Lets go, once. */
    free() {
        if (!this.held) return;
        this.held = false;
        this.mgr.release(this.group, this.entry);
    }
}
