import { spawnSync } from 'node:child_process';
import { expect, it } from 'vitest';

it.each([
    [['--prot', '80'], '--port'],
    [['--port', 'abc'], 'must be a number'],
    [['--port', '0', '--host', '192.0.2.1'], '--host'],
    [['--port', '0', '--data', 'package.json'], '--data'],
])('a start with %s fails with one line that says what to do', (options, advice) => {
    const { status, stderr } = spawnSync(
        process.execPath,
        ['--import', 'tsx', 'server/main.ts', '--no-build', ...options],
        { encoding: 'utf8' },
    );
    expect([status, stderr.trim().split('\n')]).toEqual([1, [expect.stringContaining(advice)]]);
});
