import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { assemble } from './site';

const root = mkdtempSync(join(tmpdir(), 'site-'));

/** Creates the folder of a maker's run. */
const folderOf = (files: Record<string, string>) => {
    const folder = mkdtempSync(join(root, 'made-'));
    for (const [path, text] of Object.entries(files)) {
        mkdirSync(join(folder, path, '..'), { recursive: true });
        writeFileSync(join(folder, path), text);
    }
    return folder;
};

it('restores files that an interrupted build may have changed', async () => {
    const site = join(root, 'site');
    const [last, next] = [
        folderOf({ 'code.js': 'last', 'old.js': 'last' }),
        folderOf({ 'code.js': 'next', 'new.js': 'next', 'x/last.js': 'next' }),
    ];
    await assemble([last], site);
    // The next build fails halfway, because this file is in the place of a folder.
    writeFileSync(join(site, 'x'), '');
    await expect(assemble([next], site)).rejects.toThrow();
    await expect.poll(() => readFileSync(join(site, 'code.js'), 'utf8')).toBe('next');
    rmSync(join(site, 'x'));

    const { changed, gone } = await assemble([last], site);
    expect([changed, gone]).toEqual([
        ['code.js', 'old.js'],
        ['new.js', 'x/last.js'],
    ]);
    const files = readdirSync(site).filter((file) => file.endsWith('.js'));
    expect(files.map((file) => [file, readFileSync(join(site, file), 'utf8')])).toEqual([
        ['code.js', 'last'],
        ['old.js', 'last'],
    ]);
    expect((await assemble([last], site)).changed).toEqual([]);
});

it('keeps the latest lists of files, which open pages may request', async () => {
    const site = join(root, 'lists');
    const build = async (content: string) => {
        await assemble([folderOf({ 'code.js': content })], site);
        return JSON.parse(readFileSync(join(site, 'game.version'), 'utf8')).depend;
    };
    const lists = [];
    for (let i = 0; i < 9; i++) lists.push(await build(`${i}`));
    const kept = readdirSync(site).filter((file) => file.endsWith('.depend'));
    expect(kept).toEqual(expect.arrayContaining(lists.slice(-2)));
    expect(kept.length).toBeLessThan(lists.length);
});
