import { fork } from 'node:child_process';
import { existsSync, mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it } from 'vitest';

it('writes no site when its server has ended during the build', async () => {
    const site = join(mkdtempSync(join(tmpdir(), 'site-')), 'dist');
    const builder = fork('tools/build/main.ts', ['--watch', '--site', site], { execArgv: ['--import', 'tsx'] });
    const ended = new Promise((done) => builder.on('exit', done));
    builder.disconnect();
    expect(await ended).toBe(0);
    expect(existsSync(site)).toBe(false);
});
