import type { CmdLog, CmdRecord } from 'zu_common/scene/single/global';
import { BonBuffer } from 'zu_utils/serialization/bon';
import { type Component, Multi, type Single, type World } from 'zu_utils/util/ecs';

/**
 * A value that can be recorded. `bonDecode` assigns its fields, which can notify listeners. The class must have a
 * constructor without arguments.
 */
export interface Recorded {
    bonEncode(buffer: BonBuffer): unknown;
    bonDecode(buffer: BonBuffer): unknown;
}
export type RecordedStore = Single<Recorded & object> | Multi<Component>;

export interface LogEntry {
    /** Number of the last frame before the command. */
    frame: number;
    store: RecordedStore;
    /** 0 for a `Single`. */
    entity: number;
    /** Byte offset of the entry. */
    start: number;
    /** Byte offset of the recorded value. */
    value: number;
}

/** Maximum number of frames in an accepted log: almost two days of play. Snapshots are taken far more often. */
const MAX_FRAMES = 10_000_000;

export function findRecordedStores(world: World, keys: string[]): RecordedStore[] {
    return keys.map((key) => {
        const store = world.fetchByKey(key);
        if (!store) throw new Error(`no store ${key} to record`);
        return store as unknown as RecordedStore;
    });
}

/** Returns the component of an entity, or the data of a `Single`. */
export function recordedIn(store: RecordedStore, entity: number): Recorded | undefined {
    return store instanceof Multi ? store.get(entity) : store.data;
}

/**
 * Appends an entry completely or not at all: half an entry would make all later ones unreadable. `store` counts from 1.
 * Without `frameCount`, only `RecordPlayer.play` can replay the entry.
 */
export function writeEntry(
    record: CmdRecord,
    frameCount: number | undefined,
    store: number,
    entity: number,
    value: Recorded,
) {
    const { bon } = record;
    const { tail } = bon;
    try {
        if (frameCount !== undefined) bon.writeBigInt(frameCount);
        bon.writeInt(store).writeInt(entity);
        value.bonEncode(bon);
        record.count++;
    } catch (error) {
        bon.tail = tail;
        throw error;
    }
}

/** Reads a whole log without changing the world. Throws if its structure is invalid. */
export function readLog({ saveFram, count, bin }: CmdLog, stores: RecordedStore[], frameCount: number): LogEntry[] {
    if (!(saveFram - frameCount <= MAX_FRAMES))
        throw new Error(`the log ends in frame ${saveFram}, too far after frame ${frameCount}`);
    const reader = new BonBuffer(bin);
    const entries: LogEntry[] = [];
    let lastFrame = 0;
    for (let i = 0; i < count; i++) {
        const start = reader.head;
        const frame = reader.readBigInt() as number;
        const number = reader.readInt();
        const entity = reader.readInt();
        const store = stores[number - 1];
        if (!store) throw new Error(`entry ${i} refers to unknown store ${number}`);
        if (!(frame >= lastFrame && frame <= saveFram)) throw new Error(`entry ${i} has the invalid frame ${frame}`);
        entries.push({ frame, store, entity, start, value: reader.head });
        makeBlank(store).bonDecode(reader);
        lastFrame = frame;
    }
    if (reader.head !== reader.tail) throw new Error(`${reader.tail - reader.head} bytes follow the last entry`);
    return entries;
}

function makeBlank(store: RecordedStore): Recorded {
    const Kind = (store instanceof Multi ? store.cTy : store.data.constructor) as new () => Recorded;
    return new Kind();
}
