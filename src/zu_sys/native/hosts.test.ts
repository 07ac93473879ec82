/*
 * Checks that the host-specific modules in this folder export at least the names of their plain
 * counterparts, so that callers can import either. Only names are compared, one level deep, not
 * types or behaviour. A separate test covers the system info on Windows.
 */
import { readdirSync } from 'node:fs';
import { expect, test, vi } from 'vitest';
import '../util/loader';

const folder = `${import.meta.dirname}/`;
/**
 * Replacing the match by `.ts` gives the plain module: `device/vibrate.app.ts` becomes
 * `device/vibrate.ts`.
 */
const variant = /\.(app|minigame|windows)\.ts$/;
const variants = readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter((file) => variant.test(file));

// Exports that only some hosts have.
const special = ['getSystemInfoSys', 'onConfirm'];

// Mini-games spell their kinds of network differently.
const networks = /^NetWrokType\./;

/** Names of the exports and of their members, such as "Ad.load". */
const namesIn = async (file: string) => {
    const module: Record<string, object> = await import(`${folder}${file}`);
    return Object.entries(module).flatMap(([name, value]) => [
        name,
        ...(typeof value === 'object' ? Object.keys(value).map((key) => `${name}.${key}`) : []),
    ]);
};

test.each(variants)('%s offers what the module offers on other hosts', async (file) => {
    const plain = await namesIn(file.replace(variant, '.ts'));
    const names = await namesIn(file);
    // Works in one direction only: a variant may export more than the plain module, but not less.
    expect(names).toEqual(
        expect.arrayContaining(plain.filter((name) => !special.includes(name) && !networks.test(name))),
    );
});

test('a window on Windows has plain pixels', async () => {
    const page = { innerWidth: 540, innerHeight: 960, devicePixelRatio: 2, navigator: { userAgent: 'zu_windows' } };
    for (const [name, value] of Object.entries(page)) vi.stubGlobal(name, value);
    // Imported after the globals are stubbed, so that code which runs at loading sees them too.
    const { getSystemInfo } = await import('./base/system_info.windows');
    expect(await getSystemInfo()).toMatchObject({ screenWidth: 540, pixelRatio: 1, colorDepth: 24, device: 'pc' });
    vi.unstubAllGlobals();
});
