import { expect, it, vi } from 'vitest';
import { makeEnv } from '../game_env';

const main = vi.fn(async (..._values: unknown[]) => true);
vi.mock('zu_sys/setup/main', () => ({ main }));
vi.mock('zu_sys/net/http', () => ({
    HttpDownload: class {
        constructor(
            readonly domains: string[],
            readonly path: string,
        ) {}

        async start() {
            if (this.path !== '/a.json') throw new Error('no such file');
            return new TextEncoder().encode('{"a":1}');
        }
    },
}));

it('gives other scripts the settings, and functions to load files and start the game', async () => {
    const winit = { benchmark: '' } as import('./winit').Winit;
    vi.stubGlobal('window', { winit });
    vi.spyOn(console, 'log').mockImplementation(() => {});
    const { startGame } = await import('./winit');
    const list = [['a.png', 3, 'sign', null]] as never;
    const env = { ...makeEnv(null), domains: ['http://a'] };
    const found = { version: { depend: 'all.depend' }, list };
    expect(await startGame(env, async () => found, Promise.resolve({ antialias: true }))).toBe(true);
    expect(main).toBeCalledWith(winit.env, list);
    expect(winit.env).toMatchObject({ name: 'school-preview2', version: found.version, antialias: true });

    const results = vi.fn();
    const load = (path: string) =>
        new Promise<void>((done) => {
            const onResult = (...values: unknown[]) => {
                results(...values);
                done();
            };
            winit.loadJson!(['http://a'], path, 100, onResult, onResult);
        });
    await load('/a.json');
    await load('/b.json');
    expect(results.mock.calls).toEqual([[{ a: 1 }], ['http://a/b.json', new Error('no such file')]]);
    const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
    winit.loadFail!('http://a/b.json', 'gone');
    expect(logged).toBeCalledWith('gone, http://a/b.json');
    vi.unstubAllGlobals();
});
