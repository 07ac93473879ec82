/*
 * Keeps the registry of record types and tracks which records are part of a table. Registering a
 * class creates a StructMeta, or an MStructMeta for subclasses of MStruct, and files it under the
 * name hash and the class. Adding a record finds that meta through the record's constructor and
 * stores it in `_$meta`; change notices and removal then go through this reference, so they need a
 * record that was added before. Loading the module creates the shared manager and hands it to
 * BonBuffer.
 */
import { BonBuffer } from './bon';
import type { EnumInfo, StructInfo } from './sinfo';

/** Base of every record type. */
export class Struct {
    /**
     * `declare` emits no field, so a new record has no own `_$meta` or `_$index` until it is added
     * to a table.
     */
    declare _$meta?: StructMeta | null;
    declare _$index?: number;
    static _$info: StructInfo | EnumInfo;

    static bonDecode(_buffer: BonBuffer): Struct {
        return new Struct();
    }

    /**
     * Goes through the constructor so that a subclass yields its own static `_$info` and not that
     * of the base.
     */
    _$getSinfo(): StructInfo | EnumInfo {
        return (this.constructor as typeof Struct)._$info;
    }

    addMeta(_mgr: StructMgr) {}

    removeMeta() {}

    bonEncode(buffer: BonBuffer): BonBuffer {
        return buffer;
    }
}

/** Bytes that are already encoded. */
export class Bon extends Struct {
    constructor(public bytes: Uint8Array) {
        super();
    }

    static override bonDecode(_buffer: BonBuffer): Bon {
        throw new Error('Bon is can not readed');
    }

    override bonEncode(buffer: BonBuffer) {
        return buffer.writeBon(this.bytes);
    }
}

/** A record whose type notifies listeners of new, changed and removed records. */
export class MStruct extends Struct {
    insertMeta(_mgr: StructMgr, _index: number) {}
}

export interface StructClass<T extends Struct = Struct> {
    // biome-ignore lint/suspicious/noExplicitAny: constructors can have any parameters
    new (...args: any[]): T;
    _$info: StructInfo | EnumInfo;
    bonDecode(buffer: BonBuffer): T;
}

/** A registered type. Marks records as part of a table by setting their `_$meta`. */
export class StructMeta {
    constructor(
        public construct: StructClass,
        public mgr: StructMgr,
        public info: StructInfo | EnumInfo,
        public name: string,
    ) {}

    addStruct(record: Struct) {
        record._$meta = this;
    }

    insertStruct(record: Struct, _index: number) {
        this.addStruct(record);
    }

    delStruct(record: Struct) {
        record._$meta = null;
    }

    modifyNotify(_record: Struct, ..._args: unknown[]) {}
}

type RecordListener = (record: Struct) => void;
type ModifyListener = (record: Struct, ...args: unknown[]) => void;

export class MStructMeta extends StructMeta {
    /**
     * The index for the next addStruct, above each index passed to insertStruct so far. After an
     * insert at 7 it is 8. Removal doesn't lower it, so addStruct doesn't hand out the index of a
     * removed record again.
     */
    maxIndex = 0;
    map = new Map<number, Struct>();
    add: RecordListener[] = [];
    modify: ModifyListener[] = [];
    remove: RecordListener[] = [];

    override addStruct(record: Struct) {
        this.insertStruct(record, this.maxIndex);
    }

    override insertStruct(record: Struct, index: number) {
        // This has to be the base method: the override calls insertStruct and would recurse
        // without end. Index and map are also set before the listeners run, so they can already
        // look the record up.
        super.addStruct(record);
        record._$index = index;
        if (index >= this.maxIndex) this.maxIndex = index + 1;
        this.map.set(index, record);
        for (const listener of this.add) listener(record);
    }

    /**
     * Finds the record by its index and throws before changing anything if the map has none.
     * Listeners run when the map entry is gone but the record still has its index and meta, so
     * they can tell which one was removed.
     */
    override delStruct(record: Struct) {
        const index = record._$index as number;
        const held = this.map.get(index);
        if (!held) throw new Error(`StructMeta Error:struct is not exist!,index:${index}`);
        this.map.delete(index);
        for (const listener of this.remove) listener(held);
        held._$meta = null;
        held._$index = -1;
    }

    override modifyNotify(record: Struct, ...args: unknown[]) {
        for (const listener of this.modify) listener(record, ...args);
    }

    addAddListener(listener: RecordListener) {
        this.add.push(listener);
    }

    addModifyListener(listener: ModifyListener) {
        // Replacing the array instead of extending it leaves a running modifyNotify loop on the
        // old list; the new listener is first called at the next notice.
        this.modify = [...this.modify, listener];
    }

    addRemoveListener(listener: RecordListener) {
        this.remove = [...this.remove, listener];
    }

    /**
     * Drops every entry of this function, and does nothing if it was not added. A notice already
     * under way still uses the old array.
     */
    removeAddListener(listener: RecordListener) {
        this.add = this.add.filter((other) => other !== listener);
    }

    removeModifyListener(listener: ModifyListener) {
        this.modify = this.modify.filter((other) => other !== listener);
    }

    removeRemoveListener(listener: RecordListener) {
        this.remove = this.remove.filter((other) => other !== listener);
    }
}

export class StructMgr {
    /**
     * Two numbers can lead to the same meta, as with StringWrapper, so constructMap is the one to
     * iterate when each type should come up once.
     */
    numberMap = new Map<number, StructMeta>();
    constructMap = new Map<unknown, StructMeta>();
    private listeners: ((meta: StructMeta) => void)[] = [];

    register(_hash: number, construct: StructClass, name: string) {
        const info = construct._$info;
        if (this.numberMap.has(info.name_hash)) throw new Error(`class already register, name:${name}`);
        // The test is on the prototype, so it holds for subclasses of MStruct but not for MStruct
        // itself.
        const Meta = construct.prototype instanceof MStruct ? MStructMeta : StructMeta;
        const meta = new Meta(construct, this, info, name);
        info.name = name;
        this.numberMap.set(info.name_hash, meta);
        this.constructMap.set(construct, meta);
        for (const listener of this.listeners) listener(meta);
    }

    /** Finds a type by name hash or by class. */
    lookup(key: unknown): StructMeta | undefined {
        return Number.isInteger(key) ? this.numberMap.get(key as number) : this.constructMap.get(key);
    }

    /**
     * Unlike lookup, this throws for an unknown hash, so callers need no check for undefined.
     */
    getConstructor(hash: number): StructClass {
        const meta = this.numberMap.get(hash);
        if (meta) return meta.construct;
        console.error('look struct meta fail, hashName:', hash);
        throw new Error(`look struct meta fail, hashName:${hash}`);
    }

    /** Calls the listener for every type, including those already registered. */
    onRegister(listener: (meta: StructMeta) => void) {
        this.listeners.push(listener);
        // Iterates over a copy. If the listener registers another type, register already reports
        // that one, and the live map would report it a second time.
        for (const meta of [...this.constructMap.values()]) listener(meta);
    }
}

export const structMgr = new StructMgr();
BonBuffer.typeMap = structMgr;
(globalThis as { structMgr?: StructMgr }).structMgr = structMgr;

/**
 * Looks up the exact class: an instance of an unregistered subclass is refused even if its base
 * class is registered.
 */
function metaOf(mgr: StructMgr, record: Struct): StructMeta {
    const meta = mgr.constructMap.get(record.constructor);
    if (!meta) throw new Error(`unregister struct, name:${record.constructor.name}`);
    return meta;
}

export function addToMeta(mgr: StructMgr, record: Struct) {
    metaOf(mgr, record).addStruct(record);
}

export function insertToMeta(mgr: StructMgr, record: Struct, index: number) {
    metaOf(mgr, record).insertStruct(record, index);
}

export function removeFromMeta(record: Struct) {
    (record._$meta as StructMeta).delStruct(record);
}

/**
 * Listeners get the record and four more arguments in any case; those left out arrive as
 * undefined.
 */
export function notifyModify(record: Struct, a?: unknown, b?: unknown, c?: unknown, d?: unknown) {
    (record._$meta as StructMeta).modifyNotify(record, a, b, c, d);
}
