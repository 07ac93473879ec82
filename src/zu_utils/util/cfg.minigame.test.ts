/*
 * Checks that parsing a table waits for a package that is still loading when the module with its
 * record type is not defined yet. Two tables are parsed at the same time: the package defines the
 * module of one, and the other has to fail once loading has ended.
 */
import { expect, test, vi } from 'vitest';
import { FileLoadParam, waitLoad } from 'zu_sys/load/fileload_base';
import { PackageLoad } from 'zu_sys/load/package_load';
import { Env } from 'zu_sys/util/env';
import { cfgMgr } from './cfg';
import { parseCfg } from './cfg_parse';

vi.mock('zu_sys/load/package_load', () => import('zu_sys/load/package_load.minigame'));

test('a table waits for the package with its record type, and fails when no package has it', async () => {
    // Does nothing by itself, so the package stays in loading until the test calls the success
    // callback.
    const loadSubpackage = vi.fn((_options: { success(): void }) => {});
    vi.stubGlobal('wx', { loadSubpackage });
    vi.spyOn(console, 'info').mockImplementation(() => {});
    Env.set('platform', { minigame: { subpackages: [{ name: 'shop', root: 'shop/' }] } });
    const load = new PackageLoad();
    load.addPackage('shop/');
    waitLoad(load, FileLoadParam.packageLoadSet, load.start()!);
    // Both calls start before the module exists. allSettled keeps the expected rejection from
    // hiding the result of the other table.
    const outcomes = Promise.allSettled(['shop/a.Row', 'shop/newer.Row'].map((name) => parseCfg({ [name]: [[1]] })));
    await Promise.resolve();
    // The module has to be defined before success is reported, as the waiting tables look for it
    // after that.
    _$zu.define('shop/a.struct', ['require', 'exports', 'module'], (_require, exports) => {
        exports.Row = class Row {
            constructor(readonly id: number) {}
        };
    });
    loadSubpackage.mock.calls[0][0].success();
    expect(await outcomes).toEqual([
        { status: 'fulfilled', value: undefined },
        { status: 'rejected', reason: new Error('the packages bring no module shop/newer.struct') },
    ]);
    expect(cfgMgr.get('shop/a.Row')?.get(0)).toEqual({ id: 1 });
});
