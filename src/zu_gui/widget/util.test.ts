/*
 * Feeds package files to the handlers that `registerHandler` installs and checks the resulting
 * widget entries. `ZUSYS` is mocked first: `setCfgHandler` collects the handlers by file ending,
 * `getFile` knows just the listed style files, and `requireAsync` serves modules from a table.
 * `take` then plays the arrival of one file, which lets a test choose the order.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { ZUSYS } from 'zu_sys/index';
import { Forelet } from './forelet';
import { flagMatch, registerHandler } from './util';
import { lookup, Widget } from './widget';

type FileHandler = (path: string, bytes: Uint8Array) => Promise<unknown>;

const handlers = new Map<string, FileHandler>();
/**
 * Package `c` has no style file in this list, so its widgets don't wait for one.
 */
const listed = new Set(['a/combine.kcss', 'b/combine.kcss']);
const tpl = () => undefined;
class Tips extends Widget {}
const forelet = new Forelet();

/**
 * The text after the last dot picks the handler.
 */
const take = (path: string, file: unknown) =>
    handlers.get(path.split('.').pop()!)!(path, new TextEncoder().encode(JSON.stringify(file)));

beforeAll(async () => {
    vi.spyOn(ZUSYS, 'setCfgHandler').mockImplementation(async (suffix, handler) => {
        handlers.set(suffix, handler as FileHandler);
    });
    vi.spyOn(ZUSYS.Depend, 'getFile').mockImplementation((path) => (listed.has(path) ? ({} as never) : undefined));
    const modules: Record<string, object> = {};
    for (const folder of ['a', 'b']) {
        Object.assign(modules, { [`${folder}/tips/tips.tpl`]: { tpl }, [`${folder}/tips/tips`]: { forelet, Tips } });
    }
    // An unknown name gives a module without exports; the test of the missing widget class depends
    // on it.
    const requireAsync = vi.fn(async (name: string) => modules[name] ?? {});
    Object.defineProperty(ZUSYS, 'Module', { value: { ...ZUSYS.Module, requireAsync } });
    await registerHandler({} as never);
});

const widgets = (folder: string) => ({
    [`${folder}/tips/tips.widget`]: {
        tpl: './tips.tpl',
        js: './tips.ts',
        cfg: ['./one.cfg', './two.cfg'],
        css: './tips.wcss',
    },
    [`${folder}/tips/one.cfg`]: { x: 1, y: 1 },
    [`${folder}/tips/two.cfg`]: { y: 2 },
});
const sheets = (folder: string) => ({
    [`${folder}/tips/tips.wcss`]: {
        clazz: { red: ['color', [1, 0, 0, 1]] },
        anim: { pop: { name: 'pop', attrs: [] } },
    },
});

// Each order has its own package, because values are cached by path and the second case would
// otherwise find those of the first.
test.each([
    ['a', ['widcfg', 'kcss']],
    ['b', ['kcss', 'widcfg']],
])('the two files of package %s register its widget, whichever comes first', async (folder, order) => {
    for (const suffix of order) {
        await take(`${folder}/combine.${suffix}`, suffix === 'kcss' ? sheets(folder) : widgets(folder));
    }
    const entry = lookup(`${folder}-tips-tips`)!;
    expect(entry.widget!()).toBeInstanceOf(Tips);
    expect(entry.forelet!()).toBe(forelet);
    expect([entry.tpl!.value, entry.wPath]).toEqual([tpl, `${folder}/tips/`]);
    // `two.cfg` is listed last, so its y of 2 replaces the 1, while x stays from `one.cfg`.
    expect(entry.config!.value).toEqual({ x: 1, y: 2 });
    expect(entry.sheet!.value).toEqual({
        red: { color: [1, 0, 0, 1] },
        keyframes: { pop: { name: 'pop', attrs: [] } },
    });
});

test('a module without a widget class is rejected', async () => {
    const file = { 'c/x.widget': { tpl: './x.tpl', widget: './none' } };
    await expect(take('c/combine.widcfg', file)).rejects.toThrow('no widget class in c/none');
});

// `$a` holds although a is 0, so being present is enough. In the second expression both parts
// fail: a is present and b equals x. A condition without brackets or with an unclosed one throws.
test('match expressions', () => {
    expect(flagMatch('and($a, $b=2)', { a: 0, b: 2 })).toBe(true);
    expect(flagMatch('or(not($a), $b!=x)', { a: 1, b: 'x' })).toBe(false);
    expect(flagMatch('($a.b)', {})).toBe(false);
    expect(() => flagMatch('$a', {})).toThrow('parse error, invalid pattern:');
    expect(() => flagMatch('and($a', { a: 1 })).toThrow('parse error, invalid pattern:');
});
