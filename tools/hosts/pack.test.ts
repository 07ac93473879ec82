import { existsSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, it } from 'vitest';
import { isOwnAddress, readAddress } from './address';
import { packMinigame } from './pack';

const root = mkdtempSync(join(tmpdir(), 'school-pack-'));
afterAll(() => rmSync(root, { recursive: true }));

/** Creates a maker's folder with one script and the licences. */
const makeCode = (name: string) => {
    mkdirSync(join(root, name, 'app_a'), { recursive: true });
    writeFileSync(join(root, name, 'app_a', `${name}.js`), '');
    writeFileSync(join(root, name, 'licenses.txt'), name);
    return join(root, name);
};

it.each(['', '/'])('replaces a package, but no other files in its folder, if the path ends with "%s"', async (end) => {
    const out = join(root, `package${end.length}`);
    mkdirSync(join(out, '.git'), { recursive: true });
    const own = ['project.config.json', '.git/HEAD'];
    for (const file of own) writeFileSync(join(out, file), 'mine');
    await packMinigame([makeCode('old')], out + end, {});
    await packMinigame([makeCode('new')], out + end, { domains: ['https://school.example'] });
    await expect(packMinigame([], out + end, { size: 1n })).rejects.toThrow('BigInt');
    for (const file of own) expect(readFileSync(join(out, file), 'utf8')).toBe('mine');
    expect(['old', 'new'].map((name) => existsSync(join(out, 'app_a', `${name}.js`)))).toEqual([false, true]);
    expect(readFileSync(join(out, 'game.js'), 'utf8')).toContain('https://school.example');
    expect(readFileSync(join(out, 'licenses.txt'), 'utf8')).toBe('new');
    expect(readdirSync(out).filter((name) => name.startsWith('.'))).toEqual(['.git']);
});

it('refuses a folder with other files', async () => {
    await expect(packMinigame([], makeCode('src'), {})).rejects.toThrow('contains other files');
});

it.each([
    ['https://school.example/', 'https://school.example', false],
    ['http://127.0.0.1:8080', 'http://127.0.0.1:8080', true],
    ['https://example/school//', 'https://example/school', false],
    ['school.example', undefined, false],
    ['school.example:8080', undefined, false],
    ['https://', undefined, false],
])('reads "%s" as the server address %s', (text, address, isOwn) => {
    expect(readAddress(text)).toBe(address);
    expect(isOwnAddress(text)).toBe(isOwn);
});
