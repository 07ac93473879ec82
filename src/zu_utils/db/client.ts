/*
 * Keeps tables in memory and changes them through transactions. A session runs one transaction at
 * a time and holds its pending changes in `tempTabs`, whose presence marks the transaction as
 * running. The first change in a table notes the table's version and builds on its committed tree.
 * Preparing compares these versions and sets locks; applying puts the new trees in place and
 * raises the versions. The order is start, changes, prepare, commit or rollback, end. Queries and
 * iteration read the committed tables, so a transaction does not see its own pending changes.
 */
import { ListenerList } from 'zu_utils/util/event';
import { reportFailure } from 'zu_utils/util/failure';
import { type Entry, Tree } from 'zu_utils/util/sb_tree';
import { DB, DBError, DBErrorType, type Item, type Key, Session } from './db';

type Rows = Tree<Key, unknown>;

interface Table {
    meta: unknown;
    /** Null until the table gets its first record. */
    data: Rows | null;
    /**
     * Raised once per commit, however many records it changed, so that prepare() can tell whether
     * the table is still the one a transaction started from.
     */
    version: number;
    /**
     * True from a successful prepare() until apply() or rollback() of the same transaction.
     */
    lock: boolean;
}

/**
 * `old` is undefined for a new table, and `meta` is falsy when the table has been removed.
 */
export interface MetaChange {
    meta: unknown;
    old: unknown;
    tab: string;
}

/** Pending changes of a transaction in one table. `data` is the table's content with these changes. */
interface TempModify {
    version: number;
    data: Rows | null;
    modify: Item[];
}

/** A database in memory. */
export class CDB extends DB {
    tabs = new Map<string, Table>();
    metaListeners = new ListenerList<MetaChange>();
    /**
     * Keyed by table name and independent of `tabs`: listeners can be added before their table
     * exists, and they stay when it is removed.
     */
    tabListeners = new Map<string, ListenerList<Item[]>>();

    override clone(): CDB {
        const copy = new CDB();
        copy.tabs = new Map(this.tabs);
        return copy;
    }

    addTabListener(tab: string, listener: (items: Item[]) => void) {
        let listeners = this.tabListeners.get(tab);
        if (!listeners) {
            listeners = new ListenerList();
            this.tabListeners.set(tab, listeners);
        }
        listeners.add(listener);
    }

    addListener(listener: (change: MetaChange) => void) {
        this.metaListeners.add(listener);
    }

    /** Returns the table, or throws an error with the message `failure`. */
    table(tab: string, failure: string): Table {
        const table = this.tabs.get(tab);
        if (!table) throw new DBError(failure, DBErrorType.NOT_TABLE, tab);
        return table;
    }
}

const compareNumbers = (a: Key, b: Key) => (a as number) - (b as number);

/** Orders texts by length first, then by character codes. */
function compareTexts(a: Key, b: Key): number {
    const [x, y] = [a as string, b as string];
    // 'b' precedes 'aa' because 1 - 2 is negative; 'aa' and 'ab' have equal lengths and are
    // decided by the comparison below.
    if (x.length !== y.length) return x.length - y.length;
    if (x === y) return 0;
    return x > y ? 1 : -1;
}

/**
 * Picks the order for a new tree from the type of its first key.
 */
function orderOf(key: Key) {
    if (typeof key === 'number') return compareNumbers;
    if (typeof key === 'string') return compareTexts;
    throw new Error('数据库不支持除number, string以外的主键！');
}

/** Collects changes of records, and applies them all together on commit. */
export class CTransaction {
    timeout = 5000;
    session?: CSession;
    /**
     * Holds only tables that this transaction has locked itself, so unlock() cannot release the
     * lock of another one.
     */
    private locked: Table[] = [];

    constructor(public writable = false) {}

    start(session: CSession) {
        if (session.tempTabs) {
            const message = "a transaction is going on! you can't start the next transaction";
            throw new DBError(message, DBErrorType.START, null);
        }
        // From here on, a second start() on this session throws and close() returns an error,
        // until end() removes the map.
        session.tempTabs = new Map();
        this.session = session;
    }

    end() {
        if (this.session) this.session.tempTabs = undefined;
        this.session = undefined;
    }

    /** Reads committed records only. Returns undefined for items whose table never had a record. */
    query(items: Item[], _timeout?: number): (Item | undefined)[] {
        return items.map((item) => this.query_one(item));
    }

    query_one({ tab, key }: Item, _timeout?: number): Item | undefined {
        const { data } = this.db.table(tab, 'The table is not exist, query fail!');
        return data ? { key, tab, value: data.get(key) } : undefined;
    }

    upsert(items: (Item | null | undefined)[], _timeout?: number) {
        this.checkWritable();
        for (const item of items) if (item) this.modify_one(item);
    }

    modify_one(item: Item, _timeout?: number) {
        this.checkWritable();
        const { key, value } = item;
        const temp = this.tempOf(item.tab, 'The table is not exist,upsert fail!');
        // Only null and undefined remove a record; 0, '' and false are stored as values.
        const removes = value === null || value === undefined;
        if (removes) {
            // A table without records stays null, whereas delete() throws in that case.
            temp.data = temp.data?.delete(key) ?? null;
        } else {
            // Runs even if a tree exists already, so a key that is neither number nor string is
            // rejected in filled tables too.
            const order = orderOf(key);
            // The first change starts from the committed tree itself. Keeping pending changes
            // apart therefore relies on `set` and `delete` returning a new tree and leaving the
            // old one as it was.
            temp.data = (temp.data ?? new Tree(order)).set(key, value);
        }
        // Recorded even if the key was not in the table, so listeners also hear of deletions
        // without effect.
        temp.modify.push(item);
    }

    delete(items: (Item | null | undefined)[], _timeout?: number) {
        this.checkWritable();
        for (const item of items) {
            if (!item) continue;
            const temp = this.tempOf(item.tab, 'The table is not exist, delete fail!');
            if (!temp.data) throw new DBError('The table is null, delete fail!', DBErrorType.NOT_TABLE, item.tab);
            temp.data = temp.data.delete(item.key);
            temp.modify.push(item);
        }
    }

    iter(tab: string): IterableIterator<Entry<Key, unknown>> | undefined {
        return this.db.table(tab, 'The table is not exist').data?.items();
    }

    /**
     * Defines a table, or removes it if there is no `meta`. Takes effect immediately, and stays if the transaction is
     * rolled back.
     */
    alter(tab: string, meta?: unknown) {
        const { tabs, metaListeners } = this.db;
        const table = tabs.get(tab);
        const old = table?.meta;
        // Any falsy `meta` removes the table, including '' and 0.
        if (!meta) {
            if (!table) throw new DBError('the table is not exist, delete table fail！', DBErrorType.NOT_TABLE);
            tabs.delete(tab);
        } else if (table) {
            // Only the definition is replaced; records, version and lock stay, so pending
            // transactions on this table can still commit.
            table.meta = meta;
        } else {
            tabs.set(tab, { meta, data: null, version: 0, lock: false });
        }
        metaListeners.notify({ meta, old, tab });
    }

    lock() {}

    /** Locks the changed tables. Throws if another transaction has locked or changed one of them in the meantime. */
    prepare() {
        const tables: Table[] = [];
        for (const [tab, { version }] of this.changes) {
            const table = this.db.table(tab, 'The table is not exist');
            if (table.lock) throw new DBError('the table has a lock,prepare fail!', DBErrorType.PREPARE, tab);
            // If a change noted version 0 and another transaction has committed since, the table
            // is at 1 and this one is rejected. Its tree lacks the other's records and would
            // overwrite them.
            if (table.version !== version) {
                throw new DBError('the data has changed,prepare fail!', DBErrorType.PREPARE, tab);
            }
            tables.push(table);
        }
        // Locks are set only after all tables have passed the checks, so a failure in the loop
        // above leaves none behind.
        for (const table of tables) table.lock = true;
        this.locked = tables;
    }

    commit() {
        this.apply()();
    }

    /**
     * Applies all changes. Returns a function that notifies the listeners: call it only when all databases of the
     * transaction have applied theirs, as listeners must see all changes.
     */
    apply(): () => void {
        const { db } = this;
        // Taken now because `changes` yields an empty map once end() has run, and the returned
        // function may be called after that.
        const changes = [...this.changes];
        for (const [tab, { data }] of changes) {
            const table = db.tabs.get(tab);
            // alter() takes effect at once and ignores locks, so the table may have been removed
            // since prepare().
            if (!table) continue;
            table.data = data;
            table.version++;
        }
        // Unlocking comes before any notification, so that a listener can write to the same
        // tables.
        this.unlock();
        return () => {
            for (const [tab, { modify }] of changes) notifyAll(db.tabListeners.get(tab), modify);
        };
    }

    rollback() {
        // Releases locks only. The pending changes remain in the session until end() or recover()
        // drops them.
        this.unlock();
    }

    recover() {
        this.session?.tempTabs?.clear();
    }

    private get db(): CDB {
        return this.session?.db as CDB;
    }

    private get changes(): Map<string, TempModify> {
        return this.session?.tempTabs ?? new Map();
    }

    private unlock() {
        for (const table of this.locked) table.lock = false;
        this.locked = [];
    }

    private checkWritable() {
        if (this.writable) return;
        throw new DBError('you can not write, this is a read transaction', DBErrorType.ILLEGAL_WRITE);
    }

    /**
     * Returns the pending state of a table, creating it on the first change. Version and tree are
     * read together at that moment, and later changes build on the same entry.
     */
    private tempOf(tab: string, failure: string): TempModify {
        let temp = this.changes.get(tab);
        if (!temp) {
            const { version, data } = this.db.table(tab, failure);
            temp = { version, data, modify: [] };
            this.changes.set(tab, temp);
        }
        return temp;
    }
}

/** Notifies all listeners even if one throws, since the changes are already committed. */
function notifyAll(listeners: ListenerList<Item[]> | undefined, items: Item[]) {
    for (const listener of listeners?.list ?? []) {
        try {
            listener(items);
        } catch (error) {
            reportFailure('zu_utils/db/client', error);
        }
    }
}

export class CSession extends Session {
    db?: CDB;
    tempTabs?: Map<string, TempModify>;

    /**
     * Returns errors instead of throwing them, as close() does, so callers must look at the
     * result.
     */
    override open(db: CDB) {
        if (this.db) return new DBError('the session is connecting the other', DBErrorType.DB_CONNECT);
        db.open();
        this.db = db;
        return undefined;
    }

    override close() {
        if (this.tempTabs) {
            const message = 'the session has transaction is going on, connection cannot be closed';
            return new DBError(message, DBErrorType.DB_CONNECT);
        }
        this.db?.close();
        this.db = undefined;
        return undefined;
    }

    read<T>(fn: (transaction: CTransaction) => T, _timeout?: number): T {
        const transaction = new CTransaction();
        transaction.start(this);
        try {
            return fn(transaction);
        } finally {
            transaction.end();
        }
    }

    /**
     * Runs `fn` once, without repeating it after a conflict. An error from `fn` or prepare()
     * releases the locks and is passed on, and end() then drops the pending changes in either
     * case.
     */
    write<T>(fn: (transaction: CTransaction) => T, _timeout?: number): T {
        const transaction = new CTransaction(true);
        transaction.start(this);
        try {
            const result = fn(transaction);
            transaction.prepare();
            transaction.commit();
            return result;
        } catch (error) {
            transaction.rollback();
            throw error;
        } finally {
            transaction.end();
        }
    }
}
