/*
 * Maps resource types and names to the numeric groups and keys of the engine's cache. `ResMgr`
 * asks the type for a name's group, turns the name into a number and lets the type make the actual
 * cache call, so that types can differ in how they store values. Creating a `ResMgr` also starts a
 * cleanup loop that runs for as long as the page or process does.
 */
import { JsRes } from 'engine/cache/res_kinds';
import { ResMgr as Cache, type ResRecord, type ResRef } from 'engine/cache/res_mgr';
import { now } from 'zu_sys/util/time';
import { getAtomnumber } from 'zu_utils/wasm/atom';

/** Limits of a group of resources, in bytes and in seconds without use. */
export interface GroupCfg {
    min_capacity: number;
    max_capacity: number;
    timeout: number;
}

/** Interface of resource types. The GUI has its own implementation for textures. */
export interface ResourceType {
    /**
     * Returns the index of the name's group in `getCfgs()`.
     */
    groups(name: string): number;
    getCfgs(): GroupCfg[];
    calGroupI(group: number): number;
    registerToResmgr(cache: Cache, groupId: number, min: number, max: number, timeout: number): void;
    getRes<T>(cache: Cache, groupId: number, key: number): ResRef<T> | undefined;
    createRes<T>(cache: Cache, groupId: number, key: number, cost: number, record: ResRecord<T>): ResRef<T>;
}

/**
 * Group numbers must stay below this, or they would run into the ids of the next type.
 */
const GROUPS_OF_A_TYPE = 65536;

export class ResType implements ResourceType {
    private static count = 0;
    /**
     * Ids start at 1 and aren't reused, so a kind that is registered again doesn't find values
     * cached under its former type.
     */
    readonly typeId = ++ResType.count;
    groups = ResType.defaultGroups;

    constructor(public cfg: GroupCfg[]) {}

    static defaultGroups(_name: string): number {
        return 0;
    }

    getCfgs() {
        return this.cfg;
    }

    /**
     * Changes this object only: the cache learns of new limits through another `registerRes`.
     * Leaving out `groups` puts all names back into group 0, even if a custom function was set
     * before.
     */
    reset(cfg: GroupCfg[], groups = ResType.defaultGroups) {
        this.cfg = cfg;
        this.groups = groups;
    }

    /**
     * For example, group 3 of type 2 gets the id 2 × 65536 + 3 = 131075.
     */
    calGroupI(group: number) {
        return this.typeId * GROUPS_OF_A_TYPE + group;
    }

    registerToResmgr(cache: Cache, groupId: number, min: number, max: number, timeout: number) {
        JsRes.register_to_resmgr(cache, groupId, min, max, timeout);
    }

    getRes<T>(cache: Cache, groupId: number, key: number) {
        return JsRes.get_res<T>(cache, groupId, key);
    }

    createRes<T>(cache: Cache, groupId: number, key: number, cost: number, record: ResRecord<T>) {
        return cache.create(groupId, key, cost, record);
    }
}

/** Resource cache with types and names. Cleans up every `loop_interval` milliseconds. */
export class ResMgr {
    readonly inner: Cache;

    constructor(
        capacity: number,
        public loop_interval = 1000,
    ) {
        this.inner = new Cache(capacity);
        this.collect();
    }

    registerRes(type: ResourceType) {
        // The position of a configuration in the array is its group number.
        type.getCfgs().forEach(({ min_capacity, max_capacity, timeout }, group) => {
            type.registerToResmgr(this.inner, type.calGroupI(group), min_capacity, max_capacity, timeout);
        });
    }

    /**
     * Here `record` comes before `cost`; the type's method takes them the other way round.
     */
    createRes<T>(type: ResourceType, name: string, record: ResRecord<T>, cost: number): ResRef<T> {
        return type.createRes(this.inner, groupId(type, name), getAtomnumber(name), cost, record);
    }

    getRes<T>(type: ResourceType, name: string): ResRef<T> | undefined {
        return type.getRes(this.inner, groupId(type, name), getAtomnumber(name));
    }

    private collect() {
        // Timeouts are in seconds, so the milliseconds of `now()` are converted.
        this.inner.collect(now() / 1000);
        // The next pass is scheduled after the current one, so passes can't overlap, and a changed
        // `loop_interval` applies from the next scheduling on.
        const timer = setTimeout(() => this.collect(), this.loop_interval);
        // The timer must not keep a Node.js process alive.
        (timer as { unref?: () => void }).unref?.();
    }
}

function groupId(type: ResourceType, name: string): number {
    const group = type.groups(name);
    // An index without a configuration must stop here, since `calGroupI` would compute an id for
    // it regardless.
    if (!type.getCfgs()[group]) {
        throw new Error(`group is not exist, resType: ${JSON.stringify(type)}, group: ${group}`);
    }
    return type.calGroupI(group);
}
