import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, relative } from 'node:path';
import { afterAll, expect, it } from 'vitest';
import type { Maker } from './maker';
import { startMakers } from './run';

const folder = mkdtempSync(join(tmpdir(), 'build-'));
const [source, gate, module] = ['source.txt', 'gate', 'make.ts'].map((name) => join(folder, name));
afterAll(() => rmSync(folder, { recursive: true, force: true }));

// Copies its source, but waits at the gate in between.
writeFileSync(
    module,
    `import { existsSync, readFileSync, writeFileSync } from 'node:fs';
    export const make = async (job) => {
        const text = readFileSync(${JSON.stringify(source)}, 'utf8');
        writeFileSync(${JSON.stringify(`${gate}.reached`)}, '');
        while (!existsSync(${JSON.stringify(gate)})) await new Promise((done) => setTimeout(done, 5));
        await job.write('copy.txt', text);
    };`,
);

const maker: Maker = { name: 'copy', module: relative('.', module), reads: [source], warm: true, slow: true };

const build = async () => {
    const [run] = startMakers([maker], true, join(folder, 'cache'));
    const { folder: out, error } = await run.made;
    expect(error).toBeUndefined();
    return readFileSync(join(out!, 'copy.txt'), 'utf8');
};

it('gives what the sources say at the end, also when somebody has edited them meanwhile', async () => {
    writeFileSync(source, 'first');
    const made = build();
    await expect.poll(() => existsSync(`${gate}.reached`)).toBe(true);
    writeFileSync(source, 'second');
    writeFileSync(gate, '');
    expect(await made).toBe('second');
    for (const text of ['first', 'second', 'third', 'first']) {
        writeFileSync(source, text);
        expect(await build()).toBe(text);
    }
});

it('goes on with the last good files after a mistake', async () => {
    const text = readFileSync(module, 'utf8');
    writeFileSync(module, 'export const make = ');
    const [run] = startMakers([maker], true, join(folder, 'cache'));
    const { folder: out, error } = await run.made;
    expect(error).toContain('make.ts');
    expect(readFileSync(join(out!, 'copy.txt'), 'utf8')).toBe('first');
    writeFileSync(module, text);
    expect(await build()).toBe('first');
});
