import type { ResRecord, ResRef } from 'engine/cache/res_mgr';
import { ZUSYS } from 'zu_sys/index';
import { reportFailure } from 'zu_utils/util/failure';
import { arrDrop } from 'zu_utils/util/util';
import { genKey, type Kind, Res } from './res';
import { ResMgr, ResType } from './res_mgr/mod';

export { Res } from './res';

const MODULE = 'zu_utils/res/res_mgr';
const { KeyWords } = ZUSYS.Env;

const DEFAULT_TOTAL_BYTES = 60 * 2 ** 20;
const DEFAULT_TIMEOUT_S = 60;
const DEFAULT_MIN_BYTES = 5 * 2 ** 20;
const DEFAULT_MAX_BYTES = 10 * 2 ** 20;

/** Shared cache of resources, such as images and sounds. */
export const RES_MGR = new ResMgr(ZUSYS.Env.get<number>(KeyWords.ResCacheTotalSize) || DEFAULT_TOTAL_BYTES);

type Load<T> = (tab: ResTab, kind: Kind<T>, name: string, ...args: never[]) => Promise<T>;

interface KindInfo<T> {
    resType: ResType;
    load: Load<T>;
    destroy?: (value: T) => void;
    sizeOf?: (value: T) => number;
}

/** A load in progress, shared by all callers that wait for it. */
interface Loading<T> {
    value: Promise<T>;
    waiting: number;
    /** Whether the value was added to the cache. */
    kept: boolean;
}

const kinds = new Map<string, KindInfo<unknown>>();
const loads = new Map<string, Loading<unknown>>();

/**
 * Registers a resource type. `timeout` is in seconds, `min` and `max` are in bytes. Missing limits come from the
 * environment or the defaults.
 */
export function register<T>(
    kind: Kind<T>,
    load: Load<T>,
    destroy?: (value: T) => void,
    sizeOf?: (value: T) => number,
    replace = false,
    timeout?: number,
    min?: number,
    max?: number,
) {
    if (kinds.has(kind) && !replace) {
        throw new Error(`res_mgr register failed, type has registered, type = ${kind}`);
    }
    const resType = new ResType([
        {
            timeout: timeout || limitOf(kind, KeyWords.ResTimeout) || DEFAULT_TIMEOUT_S,
            min_capacity: min || limitOf(kind, KeyWords.ResCacheSize) || DEFAULT_MIN_BYTES,
            max_capacity: max || limitOf(kind, KeyWords.ResCacheMaxSize) || DEFAULT_MAX_BYTES,
        },
    ]);
    RES_MGR.registerRes(resType);
    kinds.set(kind, { resType, load, destroy, sizeOf } as KindInfo<unknown>);
}

/** Reads a limit from the environment, which has one number for all types or one for each. */
function limitOf(kind: string, key: string): number | undefined {
    const limit = ZUSYS.Env.get<number | Record<string, number> | undefined>(key);
    return typeof limit === 'object' ? limit?.[kind] : limit;
}

function kindOf<T>(kind: Kind<T>): KindInfo<T> {
    const info = kinds.get(kind);
    if (!info) throw new Error(`res_mgr load failed, type isn't registered, type = ${kind}`);
    return info as KindInfo<T>;
}

function costOf<T>({ sizeOf }: KindInfo<T>, name: string, value: T): number {
    if (sizeOf) return sizeOf(value);
    const file = ZUSYS.Depend.getFile(name);
    if (!file) throw new Error(`the size of ${name} is unknown`);
    return file.size;
}

/** Creates a cache record. `ownKey` is set for values made by a caller, and is logged when they are destroyed. */
function recordOf<T>(info: KindInfo<T>, value: T, ownKey?: string): ResRecord<T> {
    return {
        data: value,
        destroy() {
            if (ownKey) console.log(ownKey);
            destroy(info, this.data);
            (this as Partial<ResRecord<T>>).data = undefined;
        },
    };
}

function destroy<T>(info: KindInfo<T>, value: T) {
    try {
        info.destroy?.(value);
    } catch (error) {
        reportFailure(MODULE, error);
    }
}

// biome-ignore lint/suspicious/noExplicitAny: an owner holds resources of all kinds
type AnyRes = Res<any>;

/** The references of one owner to cached resources. */
export class ResTab {
    resList: AnyRes[] = [];
    /** Maximum time for a load in milliseconds, as set by the owner. Loads ignore it. */
    timeout?: number;

    /** Returns a reference to the resource. Loads it unless it is cached or already loading. */
    load<T>(kind: Kind<T>, name: string, args: readonly unknown[] = []): Promise<Res<T>> {
        const info = kindOf(kind);
        const res = this.hold(kind, name, args, RES_MGR.getRes<T>(info.resType, name));
        return res.getContext() ? Promise.resolve(res) : this.wait(info, res);
    }

    /** Adds a value made by the caller to the cache. If the name exists, returns the cached value instead. */
    createRes<T>(name: string, kind: Kind<T>, value: T, args: readonly unknown[] = []): Res<T> {
        const info = kindOf(kind);
        const context = RES_MGR.getRes<T>(info.resType, name) ?? addToCache(info, name, value, genKey(kind, name));
        return this.hold(kind, name, args, context);
    }

    get<T>(kind: Kind<T>, name: string): Res<T> | undefined {
        const context = RES_MGR.getRes<T>(kindOf(kind).resType, name);
        return context && this.hold(kind, name, [], context);
    }

    delete(res: AnyRes): boolean {
        arrDrop(this.resList, res);
        res.free();
        return true;
    }

    clear() {
        for (const res of this.resList) res.free();
        this.resList = [];
    }

    private hold<T>(kind: Kind<T>, name: string, args: readonly unknown[], context?: ResRef<T>): Res<T> {
        const res = new Res<T>();
        res.create(name, kind, context, args);
        this.resList.push(res);
        return res;
    }

    private async wait<T>(info: KindInfo<T>, res: Res<T>): Promise<Res<T>> {
        const loading = (loads.get(res.key) as Loading<T> | undefined) ?? startLoad(this, info, res);
        loading.waiting++;
        try {
            const value = await loading.value;
            if (!this.resList.includes(res)) throw new Error('res_mgr load failed, resTab has released');
            const context = RES_MGR.getRes<T>(info.resType, res.name) ?? addToCache(info, res.name, value);
            res.create(res.name, res.type, context, res.args);
            loading.kept ||= context.link.data === value;
            return res;
        } catch (error) {
            this.delete(res);
            const reason = error instanceof Error ? error.message : error;
            throw new Error(`res_mgr load failed, ${reason}`, { cause: error });
        } finally {
            loading.waiting--;
            if (loading.waiting === 0 && !loading.kept) discard(info, loading);
        }
    }
}

function addToCache<T>(info: KindInfo<T>, name: string, value: T, ownKey?: string): ResRef<T> {
    return RES_MGR.createRes(info.resType, name, recordOf(info, value, ownKey), costOf(info, name, value));
}

function startLoad<T>(tab: ResTab, info: KindInfo<T>, res: Res<T>): Loading<T> {
    const load = async () => info.load(tab, res.type, res.name, ...(res.args as never[]));
    const loading = { value: load().finally(() => loads.delete(res.key)), waiting: 0, kept: false };
    loads.set(res.key, loading);
    return loading;
}

/** Destroys a loaded value that wasn't added to the cache. Does nothing if the load failed. */
function discard<T>(info: KindInfo<T>, loading: Loading<T>) {
    loading.value.then(
        (value) => destroy(info, value),
        () => {},
    );
}
