import { expect, it, vi } from 'vitest';
import type { Job } from '../build/maker';
import { isLibrary, readModules } from '../code/modules';
import { make } from './make';

it('lists every package that the game imports, and the owners of the fonts', async () => {
    const write = vi.fn();
    const warn = vi.fn();
    await make({ write, warn } as Partial<Job> as Job);
    const [file, text] = write.mock.lastCall!;
    expect(file).toBe('licenses.txt');
    expect(warn).not.toHaveBeenCalled();

    const modules = [...(await readModules([])).values()];
    const imported = modules.flatMap(({ dependencies }) => dependencies).filter(isLibrary);
    const packages = new Set(imported.map((name) => /^(@[^/]+\/)?[^/]+/.exec(name)![0]));
    expect(packages.size).toBeGreaterThan(0);
    const named = text.match(/(?<=^=+\n).*(?=\n=+$)/gm).flatMap((line: string) => line.split(', '));
    expect(named).toEqual(expect.arrayContaining([...packages]));
    for (const font of ['Maple Mono', 'Fredoka']) expect(text).toMatch(new RegExp(`^Copyright .*${font}`, 'm'));
});
