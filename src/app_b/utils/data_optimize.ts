import { ZUSYS } from 'zu_sys/index';

const MODULE = 'app_b/utils/data_optimize';

type Collection<R> = readonly R[] | ReadonlyMap<unknown, R>;
type Index = Map<unknown, unknown>;

/** Cache of indexes over tables and lists, by key. */
export class TempDataLibs {
    libNum = 0;
    libs = new Map<string | number, Index | undefined>();

    get(key: string | number) {
        return this.libs.get(key);
    }

    /** Without a key, stores the index under the next number. */
    tempDataSave(data: Index | undefined, key?: string) {
        this.libs.set(key || ++this.libNum, data);
    }

    /**
     * Indexes rows by a field. A row whose field is null or repeats an earlier value gets a generated key. Returns
     * undefined for fewer than two rows.
     */
    loadUnique<R extends object, K extends keyof R>(rows: Collection<R>, field: K, key?: string) {
        const index = uniqueIndex(rows, field);
        this.tempDataSave(index, key);
        return index;
    }

    /** Groups rows by the value of a field, in their order. */
    loadMultiple<R extends object, K extends keyof R>(rows: Collection<R>, field: K, key?: string) {
        const index = new Map<R[K], R[]>();
        for (const row of rowsWith(rows, field)) {
            const group = index.get(row[field]);
            if (group) group.push(row);
            else index.set(row[field], [row]);
        }
        this.tempDataSave(index, key);
        return index;
    }
}

function uniqueIndex<R extends object, K extends keyof R>(rows: Collection<R>, field: K): Map<R[K], R> | undefined {
    if ((rows instanceof Map ? rows.size : (rows as readonly R[]).length) < 2) {
        if (ZUSYS.Log.cc.warn(MODULE)) ZUSYS.Log.log('invalid arrayObject change map');
        return undefined;
    }
    const index = new Map<unknown, R>();
    let counter = 0;
    for (const row of rowsWith(rows, field)) {
        const value: unknown = row[field] ?? counter++;
        if (!index.has(value)) index.set(value, row);
        else if (typeof value === 'number') index.set(value << ++counter, row);
        else if (typeof value === 'string') index.set(value + ++counter, row);
    }
    return index as Map<R[K], R>;
}

/** Yields the rows before the first one that lacks the field. */
function* rowsWith<R extends object>(rows: Collection<R>, field: keyof R) {
    for (const row of rows.values()) {
        if (!Object.hasOwn(row, field)) {
            if (ZUSYS.Log.cc.error(MODULE)) ZUSYS.Log.log(`Cannot read property ${String(field)} of null`);
            return;
        }
        yield row;
    }
}

export const tempDataLibs = new TempDataLibs();
Object.assign(globalThis, { tempDataLibs });
