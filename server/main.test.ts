import { spawnSync } from 'node:child_process';
import { mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it } from 'vitest';

const site = mkdtempSync(join(tmpdir(), 'site-'));
writeFileSync(join(site, '.files.json'), '[]');

it.each([
    [['--prot', '80'], '--port'],
    [['--port', 'abc'], 'must be a number'],
    [['--port', '-1'], '--port'],
    [['--page', 'https://'], '--page'],
    [['--port', '0', '--host', '192.0.2.1'], '--host'],
    [['--port', '0', '--data', 'package.json'], '--data'],
    [['--port', '0', '--site', 'package.json'], '--site'],
])('a start with %s fails with one line that says what to do', (options, advice) => {
    const { status, stderr } = spawnSync(
        process.execPath,
        ['--import', 'tsx', 'server/main.ts', '--no-build', '--site', site, ...options],
        { encoding: 'utf8' },
    );
    expect([status, stderr.trim().split('\n')]).toEqual([1, [expect.stringContaining(advice)]]);
});
