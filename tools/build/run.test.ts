import { existsSync, mkdtempSync, readFileSync, realpathSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, relative } from 'node:path';
import { afterAll, expect, it } from 'vitest';
import { Job, type Maker } from './maker';
import { startMakers } from './run';

// The build names source files by their real paths, and the temp folder of macOS is a link.
const folder = realpathSync(mkdtempSync(join(tmpdir(), 'build-')));
const [source, gate, module] = ['source.txt', 'gate', 'make.ts'].map((name) => join(folder, name));
afterAll(() => rmSync(folder, { recursive: true, force: true }));

/** Returns a file's path as makers name it: relative, and with "/" on Windows too. */
const pathOf = (file: string) => relative('.', file).replaceAll('\\', '/');

// This maker copies the source file. Between reading and writing, it waits until the file `gate` exists.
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

const maker: Maker = { name: 'copy', module: pathOf(module), reads: [source], warm: true, slow: true };

const build = async () => {
    const [run] = startMakers([maker], true, join(folder, 'cache'));
    const { folder: out, error } = await run.made;
    expect(error).toBeUndefined();
    return readFileSync(join(out!, 'copy.txt'), 'utf8');
};

it('runs a maker again if its sources change during the run', async () => {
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

it('links files with unchanged text or bytes to those of the last run', async () => {
    const runs = ['run1', 'run2'].map((name) => join(folder, name));
    const write = async (out: string, changed: string) => {
        const job = new Job({ name: 'link', out, finalPath: out, made: {}, cache: folder });
        await job.write('text', 'same');
        await job.write('bytes', Buffer.from('same'));
        await job.write('changed', Buffer.from(changed));
    };
    await write(runs[0], 'old');
    await write(runs[1], 'new');
    const areLinked = ['text', 'bytes', 'changed'].map((name) => {
        const [first, second] = runs.map((run) => statSync(join(run, name)).ino);
        return first === second;
    });
    expect(areLinked).toEqual([true, true, false]);
});

it('keeps the last good files after an error in a maker', async () => {
    const text = readFileSync(module, 'utf8');
    writeFileSync(module, 'export const make = ');
    const [run] = startMakers([maker], true, join(folder, 'cache'));
    const { folder: out, error } = await run.made;
    expect(error).toContain('make.ts');
    expect(readFileSync(join(out!, 'copy.txt'), 'utf8')).toBe('first');
    writeFileSync(module, text);
    expect(await build()).toBe('first');
});

it('makes a sketch first, but only of pieces that depend on the edit and are not cached', async () => {
    const write = (name: string, text: string) => writeFileSync(join(folder, name), text);
    const colour = (name: string) => write('colour.ts', `export const colour = '${name}';`);
    write('desk.ts', "import { colour } from './colour'; export const desk = colour + ' desk';");
    write('lamp.ts', "export const lamp = 'lamp';");
    write(
        'things.ts',
        `import { desk } from './desk';
        import { lamp } from './lamp';
        export const make = async (job) => {
            for (const [name, thing] of job.shareOf(Object.entries({ desk, lamp }))) {
                const key = job.hashOfModule(${JSON.stringify(pathOf(folder))} + '/' + name + '.ts');
                await job.write(name, await job.cached(key, () => thing, () => 'rough ' + thing));
            }
        };`,
    );
    const things: Maker = {
        name: 'things',
        module: pathOf(join(folder, 'things.ts')),
        slow: true,
        sketchers: 2,
    };
    const shown = async () => {
        const made = await Promise.all(startMakers([things], true, join(folder, 'cache')).map((run) => run.made));
        return made.map((one) => ['desk', 'lamp'].map((name) => readFileSync(join(one.folder!, name), 'utf8')).join());
    };
    colour('red');
    expect(await shown()).toEqual(['red desk,lamp']);
    colour('green');
    expect(await shown()).toEqual(['rough green desk,lamp', 'green desk,lamp']);
    colour('red');
    expect(await shown()).toEqual(['red desk,lamp', 'red desk,lamp']);
});
