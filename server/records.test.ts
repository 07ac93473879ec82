import { mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { RecordFolder, UsedNames } from './records';

test('two servers can write the same record at the same time, and leave no temporary files', async () => {
    const folder = mkdtempSync(join(tmpdir(), 'records-'));
    const servers = [0, 1].map(() => new RecordFolder<{ step: number }>(folder));
    for (let step = 1; step <= 20; step++) {
        for (const server of servers) server.write('panda', { step });
        await Promise.all(servers.map((server) => server.saved()));
    }
    expect(new RecordFolder(folder).read('panda')).toEqual({ step: 20 });
    expect(readdirSync(folder)).toEqual(['panda.json']);
});

test('a failed write is reported and dropped, and the next one can succeed', async () => {
    const folder = join(mkdtempSync(join(tmpdir(), 'records-')), 'roles');
    const records = new RecordFolder<{ step: number }>(folder);
    writeFileSync(folder, 'in the way');
    records.write('panda', { step: 1 });
    expect(records.read('panda')).toEqual({ step: 1 });
    await expect(records.saved()).rejects.toThrow('EEXIST');
    expect(records.read('panda')).toBeUndefined();
    rmSync(folder);
    await records.saved();
    records.write('panda', { step: 2 });
    records.write('panda', { step: 3 });
    await records.saved();
    expect(new RecordFolder(folder).read('panda')).toEqual({ step: 3 });
});

test('the name of a truncated record is available again', () => {
    const folder = mkdtempSync(join(tmpdir(), 'records-'));
    const records = new RecordFolder<{ step: number }>(folder);
    writeFileSync(join(folder, 'panda.json'), '{"st');
    const warn = vi.spyOn(console, 'warn').mockReturnValue();
    expect([records.add('panda', { step: 1 }), records.add('panda', { step: 2 })]).toEqual([true, false]);
    expect(warn).toHaveBeenCalledOnce();
    warn.mockRestore();
});

test('expired names are removed only once a minute, so that many of them delay no sign-in', () => {
    const folder = mkdtempSync(join(tmpdir(), 'used-'));
    const used = new UsedNames(folder);
    expect([used.add('a', 10, 0), used.add('b', 1e6, 20), used.add('b', 1e6, 30)]).toEqual([true, true, false]);
    expect(readdirSync(folder)).toEqual(['10-a', '1000000-b']);
    used.add('c', 1e6, 60000);
    expect(readdirSync(folder)).toEqual(['1000000-b', '1000000-c']);
});
