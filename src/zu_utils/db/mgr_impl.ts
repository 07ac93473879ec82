/*
 * Runs transactions that can span several named databases and tells listeners about the outcome. A
 * Tr opens a session and a CTransaction for a database when it first touches it, and keeps them
 * until it ends. Committing goes through fixed stages: all databases are prepared, all changes are
 * applied, the sessions are closed, and only then are listeners called. The sessions are stored in
 * the manager, so two transactions of one manager cannot use the same database at once. The
 * promise-returning methods do their work synchronously and wrap the result.
 */
import { now } from 'zu_utils/lang/time';
import { reportFailure } from 'zu_utils/util/failure';
import type { Entry } from 'zu_utils/util/sb_tree';
import { type CDB, CSession, CTransaction } from './client';
import type { Item, Key } from './db';

export const PRIFIX = {
    mq: '_$mq/',
    rt: '_$rt/',
    db: '_$db/',
    cfg: '_$cfg/',
    code: '_$code/',
    node: '_$node/',
    temp: '_$temp/',
    connect: '_$connect/',
    action: '_$action/',
};

export interface DbListener {
    listen(items: Item[]): void;
}

/**
 * In write_sync this limits the retries; read_sync never repeats and merely rejects a timeout of
 * zero or less.
 */
const DEFAULT_TIMEOUT_MS = 10;

/** Databases by name (`ware`), and transactions over any of them. */
export class Mgr {
    dbList = new Map<string, CDB>();
    /** The connections of the transaction that is running. */
    sessions = new Map<string, CSession>();
    listeners = new Map<string, DbListener>();

    register(ware: string, db: CDB): boolean {
        // The first database registered under a name stays; false tells the caller that nothing
        // was changed.
        if (this.dbList.has(ware)) return false;
        this.dbList.set(ware, db);
        return true;
    }

    isExist(ware: string, tab: string): boolean {
        return this.dbList.get(ware)?.tabs.has(tab) ?? false;
    }

    tabInfo(ware: string, tab: string): unknown {
        // Null stands for an unknown database as well as an unknown table.
        return this.dbList.get(ware)?.tabs.get(tab)?.meta ?? null;
    }

    transaction_sync(writable = false): Tr {
        return new Tr(this, writable);
    }

    transaction(writable = false): Promise<Tr> {
        return Promise.resolve(this.transaction_sync(writable));
    }

    /**
     * Runs the function in a transaction and notifies the listeners after all changes have been applied. After each
     * error, subtracts the time since the first attempt from `timeout` (in milliseconds), and repeats the function
     * while time is left.
     */
    write_sync<T>(fn: (tr: Tr) => T, timeout = DEFAULT_TIMEOUT_MS): T {
        const start = Math.floor(now());
        let failure: unknown;
        // With a timeout of 10 and failures 2, 5 and 8 ms after the start, `left` goes 8, 3, -5,
        // so there are three attempts. If the timeout is zero or less, the function is never
        // called and the error below has no cause.
        for (let left = timeout; left > 0; left -= Math.floor(now()) - start) {
            const tr = this.transaction_sync(true);
            let result: T;
            try {
                // May run several times, so effects outside the transaction must bear repetition.
                // It must also finish its work before it returns: preparing follows at once, even
                // if the result is a promise.
                result = fn(tr);
                tr.prepare_sync();
            } catch (error) {
                failure = error;
                // Ends the failed attempt completely, because the next one needs the same sessions
                // free.
                tr.rollback_sync();
                continue;
            }
            // Kept outside the `try`: once changes are applied, running the function again would
            // apply them twice.
            tr.commit_sync();
            // `record` survives the end of the transaction. It is empty if only table definitions
            // were changed, and then nobody is notified here.
            if (tr.record.length !== 0) this.notify(tr.record);
            return result;
        }
        throw new Error('write timeout', { cause: failure });
    }

    write<T>(fn: (tr: Tr) => T, timeout?: number): Promise<T> {
        return Promise.resolve(this.write_sync(fn, timeout));
    }

    read_sync<T>(fn: (tr: Tr) => T, timeout = DEFAULT_TIMEOUT_MS): T {
        if (timeout <= 0) throw new Error('read timeout');
        const tr = this.transaction_sync();
        try {
            return fn(tr);
        } finally {
            // Reading leaves nothing to commit, so this just closes the sessions, also after an
            // error.
            tr.rollback_sync();
        }
    }

    read<T>(fn: (tr: Tr) => T, timeout?: number): Promise<T> {
        return Promise.resolve(this.read_sync(fn, timeout));
    }

    addListener(name: string, listener: DbListener): boolean {
        if (this.listeners.has(name)) {
            console.warn('DbListener is exist, name: ', name);
            return false;
        }
        this.listeners.set(name, listener);
        return true;
    }

    cancelListener(name: string) {
        this.listeners.delete(name);
    }

    notify(items: Item[]) {
        for (const [name, listener] of this.listeners) {
            // Caught per listener, so that the others are still called and write_sync can return
            // its result for a write that is already committed.
            try {
                listener.listen(items);
            } catch (error) {
                reportFailure(`zu_utils/db/mgr_impl, listener ${name}`, error);
            }
        }
    }
}

/** A transaction over several databases. Starts a transaction in each of them on first use. */
export class Tr {
    trMap = new Map<string, CTransaction>();
    /**
     * The transactions that hold locks, which are the ones a rollback must release.
     */
    prepareList: CTransaction[] = [];
    /**
     * All items passed to modify_sync, across databases and in order of the calls, for the
     * manager's listeners.
     */
    record: Item[] = [];

    constructor(
        private readonly mgr: Mgr,
        public writable = false,
    ) {}

    /** Returns the items with their stored values. An item whose table never had a record is returned unchanged. */
    query_sync(items: Item[], _timeout?: number, _lock?: boolean): Item[] {
        return items.map((item) => {
            const found = this.ware(item.ware).query_one(item);
            // The database does not know the name it is registered under, so `ware` is added back
            // from the request.
            return found ? { ...found, ware: item.ware } : item;
        });
    }

    query(items: Item[], timeout?: number, lock?: boolean): Promise<Item[]> {
        return Promise.resolve(this.query_sync(items, timeout, lock));
    }

    modify_sync(items: Item[], _timeout?: number, _lock?: boolean) {
        this.record.push(...items);
        for (const item of items) this.ware(item.ware).modify_one(item);
    }

    modify(items: Item[], timeout?: number, lock?: boolean): Promise<void> {
        return Promise.resolve(this.modify_sync(items, timeout, lock));
    }

    alter_sync(ware: string, tab: string, meta?: unknown) {
        this.ware(ware).alter(tab, meta);
    }

    alter(ware: string, tab: string, meta?: unknown): Promise<void> {
        return Promise.resolve(this.alter_sync(ware, tab, meta));
    }

    /** Iterates over the whole table in the order of its keys. Ignores start key, direction and filter. */
    iter(ware: string, tab: string, _key?: Key | null, _descending?: boolean, _filter?: unknown): DbItertor {
        return new DbItertor(this.iter_raw(ware, tab));
    }

    iter_raw(ware: string, tab: string, _key?: Key | null, _descending?: boolean, _filter?: unknown): DbItertor1 {
        return new DbItertor1(this.ware(ware).iter(tab));
    }

    prepare_sync() {
        for (const transaction of this.trMap.values()) {
            transaction.prepare();
            // Added only after its prepare() succeeded. If the second database throws, the list
            // holds the first, whose locks rollback_sync() then releases; the second has set none.
            this.prepareList.push(transaction);
        }
    }

    prepare(): Promise<void> {
        return Promise.resolve(this.prepare_sync());
    }

    commit_sync() {
        // Applies the changes in all databases before any listener runs, and keeps the
        // notifications for later.
        const notifications = [...this.trMap.values()].map((transaction) => transaction.apply());
        // Must precede the notifications: a listener that starts its own transaction would
        // otherwise get a session that is still in use, and fail.
        this.end();
        for (const notify of notifications) notify();
    }

    commit(): Promise<void> {
        return Promise.resolve(this.commit_sync());
    }

    rollback_sync() {
        for (const transaction of this.prepareList) transaction.rollback();
        this.end();
    }

    rollback(): Promise<void> {
        return Promise.resolve(this.rollback_sync());
    }

    private end() {
        for (const transaction of this.trMap.values()) {
            // Read first, because end() clears the reference. The session can be closed only after
            // that, as close() refuses while a transaction is running.
            const { session } = transaction;
            transaction.end();
            session?.close();
        }
        this.prepareList = [];
        this.mgr.sessions.clear();
        this.trMap.clear();
    }

    /**
     * Returns the transaction for a database and starts it if needed. Items without `ware` use the
     * name ''.
     */
    private ware(name = ''): CTransaction {
        let transaction = this.trMap.get(name);
        if (!transaction) {
            transaction = new CTransaction(this.writable);
            transaction.start(this.connect(name));
            // Stored only after a successful start, so `trMap` contains no transaction that failed
            // to get its session.
            this.trMap.set(name, transaction);
        }
        return transaction;
    }

    private connect(ware: string): CSession {
        const db = this.mgr.dbList.get(ware);
        if (!db) throw new Error('create tr error, DataBase is not exist!');
        // A session found here may belong to another running transaction; start() then throws,
        // which keeps them apart.
        let session = this.mgr.sessions.get(ware);
        if (!session) {
            session = new CSession();
            session.open(db);
            this.mgr.sessions.set(ware, session);
        }
        return session;
    }
}

type Row = [Key, unknown];

/**
 * Yields rows until it returns undefined. Without `entries`, as for a table that never had a
 * record, it ends at once.
 */
export class DbItertor1 {
    constructor(private readonly entries?: Iterator<Entry<Key, unknown>>) {}

    next(): Row | undefined {
        const step = this.entries?.next();
        return !step || step.done ? undefined : [step.value.key, step.value.value];
    }
}

export class DbItertor implements IterableIterator<Row> {
    constructor(private readonly rows: DbItertor1) {}

    next(): IteratorResult<Row> {
        const value = this.rows.next();
        // A row is an array and therefore truthy even if it is [0, null], so only the end of the
        // rows gives `done`.
        return value ? { done: false, value } : { done: true, value: undefined };
    }

    [Symbol.iterator]() {
        // Can be passed through only once: a second loop continues where the first stopped.
        return this;
    }
}
