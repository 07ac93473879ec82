/*
 * Tests the provider with tables in memory instead of real files. Before each test, readers for
 * files and pictures are registered that look names up with `take`, which throws for an unknown
 * name and so imitates a failed load. All tests share one provider, so its state carries over from
 * one to the next.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { RES_FILE, RES_IMAGE } from 'zu_utils/res/kinds';
import { ResTab, register } from 'zu_utils/res/res_mgr';
import { Engine } from './engine';
import { OfflineProvider } from './offline_provider';

const files: Record<string, string> = { 'a.gltf': '{"asset":{}}', 'a.bin': 'bytes', 'bad.gltf': '{' };
const pictures: Record<string, object | null> = { 'a.png': { width: 1 }, 'empty.png': null };
const take = <T>(from: Record<string, T>, name: string): T => {
    if (!(name in from)) throw new Error(`no ${name}`);
    return from[name];
};

const provider = new OfflineProvider(new ResTab());
/**
 * Resolves in either case, with the content or with the error as text, so failures can be compared
 * like results.
 */
const load = (url: string) =>
    new Promise<unknown>((done) => {
        provider.loadFile(url, done, undefined, (error) => done(String(error)));
    });

beforeEach(() => {
    const read = async (_tab: unknown, _kind: string, name: string) => new TextEncoder().encode(take(files, name));
    register(RES_FILE, read, undefined, () => 1, true);
    const look = async (_tab: unknown, _kind: string, name: string) => take(pictures, name) as HTMLImageElement;
    register(RES_IMAGE, look, undefined, () => 1, true);
    // Keeps the output quiet. The calls are still recorded, and the picture test reads those of
    // `console.error`.
    for (const method of ['log', 'error'] as const) vi.spyOn(console, method).mockImplementation(() => {});
});

it('reads models as JSON, and other files as one shared buffer', async () => {
    expect(await load('a.gltf')).toEqual({ json: { asset: {} } });
    const bytes = (await load('a.bin')) as ArrayBuffer;
    expect(new TextDecoder().decode(bytes)).toBe('bytes');
    expect(await load('a.bin')).toBe(bytes);
    expect([await load('bad.gltf'), await load('none.bin')]).toEqual([
        expect.stringContaining('JSON'),
        expect.stringContaining('no none.bin'),
    ]);
    // Neither the successful nor the failed loads may leave an entry in the table.
    expect(provider.resTab.resList).toEqual([]);
});

it('returns a picture as soon as a try succeeds', async () => {
    const seen: unknown[] = [];
    for (const name of ['none.png', 'empty.png', 'a.png']) {
        provider.loadImage(name, {} as HTMLImageElement, (picture) => seen.push(picture));
    }
    await vi.waitFor(() => expect(seen).toEqual([pictures['a.png']]));
    const reasons = vi.mocked(console.error).mock.calls.map(([text, { message }]) => `${text} ${message}`);
    // Sorted, because the order in which the two failures are reported doesn't matter. An empty
    // result counts as a failure too.
    expect(reasons.sort()).toEqual([
        'empty.png failed: OfflineProvider.loadImage Error',
        'none.png failed: res_mgr load failed, no none.png',
    ]);
    // From now on the name can be found, so a retry succeeds without another call of `loadImage`.
    // The longer limit leaves time for that retry.
    pictures['none.png'] = { width: 2 };
    await vi.waitFor(() => expect(seen).toEqual([{ width: 1 }, { width: 2 }]), 5000);
});

it('keeps the first animation keys of a name, even after they are released', () => {
    const [first, second] = [1, 2].map((frame) => [{ frame, value: 0 }]);
    provider.createAnimationKeys('walk', first);
    provider.createAnimationKeys('walk', second);
    provider.releaseAnimationKeys('walk');
    expect(provider.loadAnimationKeys('walk')).toBe(first);
});

it('is shared by all engines', () => {
    // Must come before `prepare`, whose effect lasts for the rest of the run. The check throws
    // ahead of the stock constructor, so an empty object is enough as a canvas.
    expect(() => new Engine({} as HTMLCanvasElement)).toThrow('Engine.prepare');
    const [first, second] = [new ResTab(), new ResTab()];
    Engine.prepare(first);
    Engine.prepare(second);
    expect([Engine.loader.resTab, Engine.ofl.resTab]).toEqual([first, first]);
});
