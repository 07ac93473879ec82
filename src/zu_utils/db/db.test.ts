/*
 * Tests the in-memory database, mostly through the manager, with a new database and manager for
 * each test. Both tables start without records at version 0. The helpers write and read in
 * transactions of their own, so they see committed data only. Where two transactions must overlap,
 * a separate session connects to the database directly, because the manager shares one session per
 * database.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { CDB, CSession } from './client';
import { DBErrorType, type Item } from './db';
import { Mgr, type Tr } from './mgr_impl';

const WARE = 'memory';
let db: CDB;
let mgr: Mgr;
/**
 * The default value null makes the item a deletion when it is written; queries ignore the value.
 */
const item = (tab: string, key: number | string, value: unknown = null): Item => ({ ware: WARE, tab, key, value });
const write = (...items: Item[]) => mgr.write_sync((tr) => tr.modify_sync(items));
/**
 * The rows are copied into an array while the transaction is still open.
 */
const rows = (tab: string) => mgr.read_sync((tr) => [...tr.iter(WARE, tab)]);
/**
 * Gives [version, lock] for each table in the order of creation, so 'a' comes first.
 */
const locks = () => [...db.tabs.values()].map(({ version, lock }) => [version, lock]);

beforeEach(() => {
    db = new CDB();
    mgr = new Mgr();
    mgr.register(WARE, db);
    mgr.write_sync((tr) => {
        // Defining a table does not raise its version, so the expected versions below count
        // commits.
        for (const tab of ['a', 'b']) tr.alter_sync(WARE, tab, '_init');
    });
});

test('rows are sorted by key: numbers ascending, shorter texts first', () => {
    write(...[10, 9, 2].map((key) => item('a', key, key)), ...['b', 'aa', 'a'].map((key) => item('b', key, key)));
    expect(rows('a').map(([key]) => key)).toEqual([2, 9, 10]);
    expect(rows('b').map(([key]) => key)).toEqual(['a', 'b', 'aa']);
    // With no value given, this removes key 9 and leaves 2 and 10.
    write(item('a', 9));
    expect(rows('a')).toHaveLength(2);
});

test('a commit applies all changes before it notifies each listener once', () => {
    // Keeps the expected failure report out of the test output and lets it be counted.
    const error = vi.spyOn(console, 'error').mockImplementation(() => {});
    const trace: unknown[] = [];
    db.addTabListener('a', () => {
        // Reads the other table from within a listener: a length of 1 proves that the change in
        // 'b' was applied before 'a' was notified.
        trace.push(['a', rows('b').length]);
        throw new Error('oh');
    });
    db.addTabListener('a', (items) => trace.push(items.map(({ key }) => key)));
    db.addTabListener('b', (items) => trace.push(items.map(({ key }) => key)));
    mgr.addListener('log', { listen: (items) => trace.push(items.length) });
    const work = vi.fn((tr: Tr) => tr.modify_sync([item('a', 1, 'x'), item('b', 2, 'y'), item('a', 3, 'z')]));
    mgr.write_sync(work);
    // The throwing listener comes first, then the second one of 'a' with keys 1 and 3, then that
    // of 'b', and last the manager's listener with all 3 items.
    expect(trace).toEqual([['a', 1], [1, 3], [2], 3]);
    // An error in a listener must not cause a retry, as the changes are already committed.
    expect(work).toHaveBeenCalledTimes(1);
    expect(error).toHaveBeenCalledTimes(1);
    expect(locks()).toEqual([
        [1, false],
        [1, false],
    ]);
});

test('a listener may write, too', () => {
    // Works only because the outer transaction has ended and released its session before listeners
    // run.
    db.addTabListener('a', () => write(item('b', 1, 'follows')));
    write(item('a', 1, 'x'));
    expect(rows('b')).toEqual([[1, 'follows']]);
});

test('a failed write changes nothing, is retried for a while, and keeps its cause', () => {
    let tries = 0;
    const failing = () =>
        mgr.write_sync((tr) => {
            tr.modify_sync([item('a', 5, 'x')]);
            tries++;
            throw new Error('reason');
        }, 3);
    expect(failing).toThrow('write timeout');
    expect(failing).toThrow(expect.objectContaining({ cause: new Error('reason') }));
    // `tries` counts both calls of `failing`, so more than 2 means that at least one of them
    // repeated its function.
    expect(tries).toBeGreaterThan(2);
    expect([rows('a'), locks()]).toEqual([
        [],
        [
            [0, false],
            [0, false],
        ],
    ]);
});

test('the second of two concurrent transactions is rejected: by version, by lock, or at its start', () => {
    const tr = mgr.transaction_sync(true);
    tr.modify_sync([item('a', 1, 'mine')]);
    // The manager hands out the session that `tr` is using, and starting a second transaction on
    // it throws.
    expect(() => mgr.transaction_sync(true).modify_sync([item('a', 1, 'x')])).toThrow('a transaction is going on!');

    const session = new CSession();
    session.open(db);
    // Raises the version of 'a' to 1 while `tr` has noted 0. The null entry is skipped.
    session.write((other) => other.upsert([item('a', 2, 'theirs'), null]));
    expect(() => tr.prepare_sync()).toThrow('the data has changed,prepare fail!');
    tr.rollback_sync();

    const slow = mgr.transaction_sync(true);
    // Starts from version 1, whose tree already contains key 2; that is why both records are there
    // at the end.
    slow.modify_sync([item('a', 1, 'mine')]);
    slow.prepare_sync();
    expect(() => session.write((other) => other.modify_one(item('a', 3, 'x')))).toThrow('the table has a lock');
    slow.commit_sync();
    expect(rows('a')).toEqual([
        [1, 'mine'],
        [2, 'theirs'],
    ]);
});

test('a deletion in a table that never had a row changes nothing, but notifies listeners', () => {
    const listener = vi.fn();
    db.addTabListener('a', listener);
    write(item('a', 1));
    expect(listener).toHaveBeenCalledWith([item('a', 1)]);
    // The table still has no tree, so the query hands back the item it was given.
    expect(mgr.read_sync((tr) => tr.query_sync([item('a', 1)]))).toEqual([item('a', 1)]);
    expect(rows('a')).toEqual([]);
});

test('table definitions change at once and notify listeners', () => {
    const listener = vi.fn();
    db.addListener(listener);
    const tr = mgr.transaction_sync();
    tr.alter_sync(WARE, 'a', 'new');
    tr.alter_sync(WARE, 'b');
    // Neither definition change is undone by this.
    tr.rollback_sync();
    expect(listener.mock.calls).toEqual([
        [{ meta: 'new', old: '_init', tab: 'a' }],
        [{ meta: undefined, old: '_init', tab: 'b' }],
    ]);
    expect([mgr.tabInfo(WARE, 'a'), mgr.tabInfo(WARE, 'b'), mgr.isExist('x', 'a')]).toEqual(['new', null, false]);
});

test('impossible operations throw specific errors', () => {
    const inside = (work: (tr: Tr) => void, writable = true) => {
        const tr = mgr.transaction_sync(writable);
        try {
            work(tr);
        } finally {
            // Frees the shared session even when `work` throws; otherwise the next case would fail
            // at its start.
            tr.rollback_sync();
        }
    };
    const missing = expect.objectContaining({ type: DBErrorType.NOT_TABLE, info: 'c' });
    expect(() => inside((tr) => tr.modify_sync([item('c', 1, 1)]))).toThrow(missing);
    expect(() => inside((tr) => tr.query_sync([item('c', 1)]))).toThrow(missing);
    expect(() => inside((tr) => tr.modify_sync([item('a', 1, 1)]), false)).toThrow('this is a read transaction');
    // Covers a table without a tree and one that has just got a pending tree from a valid key.
    for (const rows of [[], [item('a', 1, 1)]]) {
        const odd = [...rows, item('a', {} as never, 1)];
        expect(() => inside((tr) => tr.modify_sync(odd))).toThrow('数据库不支持除number');
    }
    expect(() => inside((tr) => tr.alter_sync('disk', 'a', 1))).toThrow('DataBase is not exist');
    expect(mgr.register(WARE, db)).toBe(false);
    const session = new CSession();
    session.open(db);
    expect(session.open(db)).toMatchObject({ type: DBErrorType.DB_CONNECT });
    // The error is returned, not thrown, and the session stays connected.
    session.read(() => expect(session.close()).toMatchObject({ type: DBErrorType.DB_CONNECT }));
});
