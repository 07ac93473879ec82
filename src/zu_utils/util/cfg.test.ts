/*
 * Checks how parsed configuration tables become records and how cfgMgr finds them, by row number
 * or by key field. The tests share the global cfgMgr and the registered types, so tables filled by
 * one test are still there when the next one starts. The last test goes through the file handlers,
 * from raw bytes to finished tables.
 */
import { expect, test, vi } from 'vitest';
import { ZUSYS } from 'zu_sys/index';
import { record, Str, U32 } from 'zu_utils/serialization/record';
import { StructInfo } from 'zu_utils/serialization/sinfo';
import { Struct, structMgr } from 'zu_utils/serialization/struct_mgr';
import { cfgMgr } from './cfg';
import { parseCfg, registerCfgHandler } from './cfg_parse';

const ERRORS = 'test/errors.ErrorCfg';
const fields = { id: U32, errorCode: U32, message: Str };
// The primary entry names two key fields, separated by a hyphen; the first test looks rows up by
// each of them.
record(ERRORS, { db: 'memory', primary: 'id-errorCode' }, fields);
/**
 * Same fields but no key, so its rows can only be found by number.
 */
const Plain = record('test/errors.Plain', {}, fields);

const bytesOf = (content: unknown) => new TextEncoder().encode(JSON.stringify(content));

test('rows are found by each key field of their type; of two with the same key, the later one', async () => {
    await parseCfg({
        [ERRORS]: [
            [1, 101, '金币不足'],
            [2, 103, 'old'],
            [2, 104, 'new'],
        ],
    });
    const byId = cfgMgr.getPrimary(ERRORS, 'id');
    // Rows 2 and 3 share id 2, so 'new' replaces 'old' there. Their error codes 103 and 104
    // differ, which is why the other index has size 3.
    expect([...(byId ?? [])].map(([id, row]) => [id, (row as { message: string }).message])).toEqual([
        [1, '金币不足'],
        [2, 'new'],
    ]);
    expect(cfgMgr.getPrimary(ERRORS, 'errorCode')?.size).toBe(3);
    expect(cfgMgr.get(ERRORS)).toBeUndefined();
});

test('rows of a type without key fields are numbered', async () => {
    // The rows give only the first field, and the other table has no rows at all; both are
    // accepted.
    await parseCfg({ 'test/errors.Plain': [[7], [8]], [ERRORS]: [] });
    const rows = [...(cfgMgr.get('test/errors.Plain') ?? [])];
    expect(rows).toEqual([
        [0, new Plain({ id: 7 })],
        [1, new Plain({ id: 8 })],
    ]);
});

test('pairs from several files form one table with an index', async () => {
    class Entrance extends Struct {
        static override _$info = new StructInfo('test/entrance.Entrance', 4711, new Map([['primary', 'path']]));
        constructor(
            readonly path: string,
            readonly note: Map<string, string>,
        ) {
            super();
        }
    }
    // The class is only reachable through this module, whose name is the part of the table name
    // before the dot plus '.struct'. The lookup below confirms that the type is not registered
    // before parsing.
    _$zu.define('test/entrance.struct', ['require', 'exports', 'module'], (_require, exports) => {
        exports.Entrance = Entrance;
    });
    const name = 'test/entrance.Entrance';
    expect(structMgr.lookup(4711)).toBeUndefined();
    await parseCfg({
        [name]: [
            ['a', [['x', '1']]],
            ['b', []],
        ],
    });
    await parseCfg({ [name]: [['b', [['y', '2']]]] });
    // The second call added its row as number 2 and kept the first two. Both rows for 'b' remain
    // in the table, while the index by path leads to the later one.
    expect([...(cfgMgr.get(name)?.keys() ?? [])]).toEqual([0, 1, 2]);
    expect(cfgMgr.getPrimary(name, 'path')?.get('a')).toEqual(new Entrance('a', new Map([['x', '1']])));
    expect(cfgMgr.getPrimary(name, 'path')?.get('b')).toEqual(new Entrance('b', new Map([['y', '2']])));
    // The first name has a module without such an export, the second has no dot and so no type
    // name.
    for (const odd of ['test/entrance.Other', 'test/entrance']) {
        await expect(parseCfg({ [odd]: [[1]] })).rejects.toThrow(`no record type for the table ${odd}`);
    }
});

test('a file is decoded and built in two tasks, and rejected if it is no JSON', async () => {
    const handlers = new Map<string, (path: string, bytes: Uint8Array) => Promise<unknown>>();
    // Collects the handlers instead of installing them, so that the test can call them with its
    // own bytes.
    vi.spyOn(ZUSYS, 'setCfgHandler').mockImplementation(async (suffix, handler) => {
        if (handler) handlers.set(suffix, handler);
    });
    // The spy only counts; the tasks still run.
    const exec = vi.spyOn(_$zu, 'exec');
    registerCfgHandler();
    expect([...handlers.keys()]).toEqual(['cfg.json', 'jcfg']);
    // A jcfg file bundles several files by path, each with its own tables.
    const file = { 'a/cfg.json': { [ERRORS]: [[5, 1, 'five']] }, 'b/cfg.json': { 'test/errors.Plain': [[9]] } };
    await handlers.get('jcfg')?.('a.jcfg', bytesOf(file));
    expect(exec).toHaveBeenCalledTimes(2);
    // Rows from earlier tests are gone: only id 5 is left here, and Plain went from two rows to
    // one.
    expect([...(cfgMgr.getPrimary(ERRORS, 'id')?.keys() ?? [])]).toEqual([5]);
    expect(cfgMgr.get('test/errors.Plain')?.size).toBe(1);
    // These three bytes are the UTF-8 byte order mark, which JSON.parse would reject if it stayed
    // in the text.
    const marked = new Uint8Array([0xef, 0xbb, 0xbf, ...bytesOf({ 'test/errors.Plain': [[1], [2]] })]);
    await handlers.get('cfg.json')?.('b.cfg.json', marked);
    expect(cfgMgr.get('test/errors.Plain')?.size).toBe(2);
    // Without its opening quote the text is no valid JSON, and the handler has to pass the
    // SyntaxError on as a rejection.
    await expect(handlers.get('cfg.json')?.('a.cfg.json', bytesOf('').slice(1))).rejects.toThrow(SyntaxError);
});
