import { mkdtempSync, rmSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { type AddressInfo, createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { LIGHTOPEN } from 'app_b/constant/school_con';
import type { Route } from 'playwright-core';
import sharp from 'sharp';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { closeBrowser, runToEnd } from '../game';
import { prepareVisit } from '../open_school';
import { emptyTill, loadSounds, soundsOfDay } from '../sounds_of_day';
import { type HostGame, hasAll, openHost } from './open';

vi.setConfig({ testTimeout: 240_000, hookTimeout: 240_000 });

const UNREACHABLE = '连不上学校: 正在重新连接。请检查网络，或者再试一次。';

const folder = join(mkdtempSync(join(tmpdir(), 'school-minigame-')), 'package');
let game: HostGame;

const open = async (options: Parameters<typeof openHost>[2] = {}) => {
    game = await openHost('tests/hosts/minigame_host.ts', folder, options);
};

const valueOf = (module: string, name: string) => {
    const world = _$zu._modules.get('app_b/scene/world_init')?.exports?.SceneMap?.world;
    const single = _$zu._modules.get(module)?.exports?.[name];
    return single && world?.fetchSingle(single)?.data;
};

const entered = () =>
    expect
        .poll(
            () => game.worker.evaluate(`(${valueOf})('app_b/ecs/component/school_fun_c', 'LoginMainEndCmdC')?.state`),
            {
                timeout: 120_000,
                interval: 200,
            },
        )
        .toBeTruthy();

const frame = () =>
    game.worker.evaluate(`(${valueOf})('zu_common/scene/single/global', 'FrameTime').count`) as Promise<number>;

const camera = () =>
    game.worker.evaluate(
        `(({ x, z }) => [x, z])(_$zu.require('app_b/constant/scene_data').SchoolScene.camera.position)`,
    );

const finger = (name: string, clientX: number, clientY = 420) =>
    game.order({ touch: { name, event: { changedTouches: [{ identifier: 0, clientX, clientY }] } } });

const tapText = async (text: string) => {
    const place = await game.see(text);
    for (const name of ['TouchStart', 'TouchEnd']) {
        await finger(name, ...place);
        await game.page.waitForTimeout(60);
    }
};

/** Returns the files of the looping sounds that are playing. */
const playing = async () => (await game.reported<string[]>('playing')).at(-1) ?? [];

const isWriting = () =>
    game.worker.evaluate(`_$zu._modules.get('zu_sys/load/init').exports.Load.localStore.writeFileQueue.writing`);

beforeAll(() =>
    runToEnd('tools/hosts/main.ts', [
        ...['--host', 'minigame', '--site', folder, '--server', process.env.GAME_ADDRESS!],
        ...['--set', 'ad_unit_id=any'],
    ]),
);

afterEach(() => game.close());

afterAll(async () => {
    await closeBrowser();
    rmSync(folder, { recursive: true, force: true });
});

it('opens the school without a web page, and later starts load only the version file, even after an early restart', async () => {
    const requests: string[] = [];
    const before = async (page: HostGame['page']) => {
        page.on('request', (request) => {
            const { pathname, searchParams } = new URL(request.url());
            requests.push(pathname + (searchParams.get('f') ?? ''));
        });
    };
    const fetched = () => requests.splice(0).filter((path) => !/^\/(package|empty|host|oauth)/.test(path));
    await open({ before });
    await entered();
    // The canvas isn't dark: it shows the school, perhaps dimmed behind the first dialogue.
    const { dominant } = await sharp(await game.picture('minigame')).stats();
    expect(dominant.g).toBeGreaterThan(60);
    expect(game.errors).toEqual([]);
    expect(fetched().join()).toContain('/batch');
    await expect.poll(async () => (await game.reported('played')).join()).toContain('goschool');
    await game.restart();
    await entered();
    // Pictures and models still load after the school has opened, and are written one by one.
    const isBusy = async () => {
        await game.page.waitForTimeout(3000);
        return fetched().length > 0 || (await isWriting());
    };
    await expect.poll(() => hasAll(game), { timeout: 90_000 }).toBe(true);
    await expect.poll(isBusy, { timeout: 90_000 }).toBe(false);
    const startAgain = async () => {
        await game.restart();
        await entered();
        await game.page.waitForTimeout(3000);
        return fetched();
    };
    // On a busy machine, a sound may play so late that it is only cached during a later start.
    await expect.poll(startAgain, { timeout: 120_000 }).toEqual(['/game.version']);
    expect(game.errors).toEqual([]);
});

it('is paused in the background, and reacts to touches', async () => {
    await open({ hash: '#debug-prepared' });
    await entered();
    await expect.poll(frame).toBeGreaterThan(await frame());
    await game.order({ emit: 'Hide' });
    const hidden = await frame();
    await game.page.waitForTimeout(500);
    expect(await frame()).toBe(hidden);
    await game.order({ emit: 'Show' });
    await expect.poll(frame).toBeGreaterThan(hidden);
    await game.leave();
    await game.comeBack();
    await expect.poll(frame).toBeGreaterThan(await frame());

    const before = await camera();
    await finger('TouchStart', 300);
    for (const x of [280, 240, 200]) {
        await finger('TouchMove', x);
        await game.page.waitForTimeout(60);
    }
    await finger('TouchEnd', 200);
    await expect.poll(camera).not.toEqual(before);
});

it('opens at the second try, gets dark at night, and stays paused behind a dialogue', async () => {
    const busy = ['getStorage', 'getStorageInfo'];
    await open({ hash: '#debug-prepared', broken: Object.fromEntries(busy.map((name) => [name, 1e9])) });
    await game.see('学校没能打开。学校的记录还在，请再试一次。');
    for (const name of busy) await game.order({ mend: name });
    await tapText('再试一次');
    await entered();

    await game.worker.evaluate(prepareVisit);
    const light = async () => {
        // sharp caches files by name, so the picture is read here.
        const picture = await readFile(await game.picture('minigame'));
        const { channels } = await sharp(picture).stats();
        return channels.reduce((sum, { mean }) => sum + mean, 0);
    };
    const day = await light();
    await game.worker.evaluate((second) => visit.until(second), LIGHTOPEN);
    // Dusk takes half a minute. Afterwards the lamps in the rooms are lit, so the picture stays rather bright.
    await expect.poll(light, { timeout: 90_000, interval: 1000 }).toBeLessThan(0.9 * day);

    await game.worker.evaluate(() => {
        const { TidGroup } = _$zu.require('app_b/constant/dialogues_constent');
        _$zu.require('app_c/newbie/client/dialogues_sys/dialogues_util').startDialog(TidGroup.School);
    });
    await game.see('秘书小乐');
    const stopped = await frame();
    for (const name of ['Hide', 'Show']) {
        await game.order({ emit: name });
        await game.page.waitForTimeout(500);
        expect(await frame()).toBe(stopped);
    }
});

it('plays the music, clicks, bells and coins of a day', async () => {
    await open({ hash: '#debug-prepared' });
    await entered();
    let count = 0;
    /** Returns the names of the sounds that have started since the last call. */
    const heard = async () => {
        const files = (await game.reported<string>('played')).slice(count);
        count += files.length;
        return files.map((file) => /(\w+)\.mp3$/.exec(file)?.[1]);
    };
    await expect.poll(heard).toContain('goschool');
    await game.worker.evaluate(prepareVisit);
    await game.worker.evaluate(loadSounds);

    const place = await game.see('学校秘籍');
    await heard();
    await finger('TouchStart', ...place);
    await expect.poll(heard).toContain('button');
    await finger('TouchMove', 200, 400);
    await finger('TouchEnd', 200, 400);
    // Otherwise, the second with the sound could pass before it is expected.
    await game.worker.evaluate(() => visit.pause());
    for (const [second, sound] of soundsOfDay) {
        await game.worker.evaluate((before) => visit.until(before), second - 1);
        await heard();
        await game.worker.evaluate((now) => visit.until(now), second);
        await expect.poll(heard, { message: `${second}` }).toContain(sound);
    }
    await game.worker.evaluate(emptyTill);
    await expect.poll(heard).toContain('money');
    // The files already have the right volume, so the game doesn't change the volume of the host's sound players.
    for (const volume of await game.reported('volume')) expect(volume).toBe(1);
});

it('opens on a phone without free storage, and loads failed packages again', async () => {
    await open({ room: 200_000, broken: { zu_common: 2, app_b: 1 } });
    await entered();
    expect(await game.reported('notice')).toEqual([]);
});

it('shows a notice on another host while the server is unreachable, and retries on request', async () => {
    // First the version file fails, then the other files, then the connection to the game server.
    const down = ['/game.version', '/batch'];
    const answer = (route: Route) =>
        down.includes(new URL(route.request().url()).pathname) ? route.abort() : route.continue();
    await open({ maker: 'tt', before: (page) => page.route(/\/(game\.version|batch)\?/, answer) });
    for (const i of [0, 1, 2]) {
        await expect.poll(() => game.reported('notice'), { timeout: 60_000 }).toEqual(Array(i + 1).fill(UNREACHABLE));
        down.shift();
        await game.order({ detour: i === 2 ? undefined : 'ws://127.0.0.1:1' });
        await game.order({ emit: 'confirm' });
    }
    await entered();
    expect(await game.reported('exit')).toEqual([]);
});

it.each([
    ['a file', '/batch'],
    ['an account', '/api/sso/random'],
])('repeats a hanging request for %s when the player retries', async (_what, path) => {
    let hangs = true;
    const requests: number[] = [];
    const before = (page: HostGame['page']) =>
        page.route(
            (url) => url.pathname === path,
            (route) => {
                requests.push(Date.now());
                return hangs ? undefined : route.continue();
            },
        );
    await open({ before });
    await expect.poll(() => game.reported('notice'), { timeout: 60_000 }).toEqual([UNREACHABLE]);
    expect(Date.now() - requests[0]).toBeLessThan(14_000);
    hangs = false;
    const pressed = Date.now();
    await game.order({ emit: 'confirm' });
    await entered();
    expect(requests.find((time) => time > pressed)! - pressed).toBeLessThan(2000);
    expect(await game.reported('notice')).toEqual([UNREACHABLE]);
});

it('replaces a hanging connection when the player retries', async () => {
    const closed: number[] = [];
    const silent = createServer((socket) => {
        socket.on('error', () => {}).on('close', () => closed.push(Date.now()));
        socket.resume();
    });
    await new Promise<void>((done) => silent.listen(0, '127.0.0.1', done));
    const sendToSilence = async (route: Route) => {
        await game.order({ detour: `ws://127.0.0.1:${(silent.address() as AddressInfo).port}` });
        await route.continue();
    };
    await open({ before: (page) => page.route('**/api/sso/random?*', sendToSilence) });
    await expect.poll(() => game.reported('notice'), { timeout: 60_000 }).toEqual([UNREACHABLE]);
    expect(closed).toEqual([]);
    await game.order({ detour: undefined });
    await game.order({ emit: 'confirm' });
    await expect.poll(() => closed.length).toBe(1);
    await entered();
    silent.close();
});

it('is paused and silent after loading in the background, and starts when the player returns', async () => {
    let hangs = true;
    const before = (page: HostGame['page']) =>
        page.route(/\/batch\?/, (route) => (hangs ? undefined : route.continue()));
    await open({ hash: '#debug-prepared', before });
    await game.page.waitForRequest(/\/batch\?/);
    await game.leave();
    hangs = false;
    // Longer than the time after which the game reports a hanging download.
    await game.page.waitForTimeout(11_000);
    await game.comeBack();
    await game.page.waitForTimeout(500);
    await game.order({ emit: 'Hide' });
    await entered();
    expect(await game.reported('notice')).toEqual([]);
    const stopped = await frame();
    await game.page.waitForTimeout(2000);
    expect([await frame(), await playing()]).toEqual([stopped, []]);
    await game.comeBack();
    await expect.poll(playing).toEqual([expect.stringContaining('goschool')]);
    await expect.poll(frame).toBeGreaterThan(stopped);
});

it('resumes the music after a call and after a video', async () => {
    await open({ hash: '#debug-prepared' });
    await entered();
    const music = [expect.stringMatching(/\.mp3$/)];
    await expect.poll(playing).toEqual(music);
    await game.order({ interrupt: true });
    await expect.poll(playing).toEqual([]);
    await game.order({ interrupt: false });
    await expect.poll(playing).toEqual(music);

    await game.worker.evaluate(() => {
        const { AdManage } = _$zu.require('app_a/ad/ad');
        AdManage.loadAd(
            'reward',
            () => setTimeout(() => AdManage.showAd('reward')),
            () => {},
        );
    });
    await expect.poll(() => game.reported('video')).toEqual([true]);
    expect(await playing()).toEqual([]);
    await game.order({ closeVideo: true });
    await expect.poll(playing).toEqual(music);
});

it.each([
    ['UpdateReady', '更新以后就能接着玩。', 'updated'],
    ['CheckForUpdate', '请关掉游戏，过一会儿再打开就能接着玩。', 'exit'],
])('loads and stores nothing when it cannot read the server’s tables: %s', async (event, advice, end) => {
    const requests: string[] = [];
    const answer = async (route: Route) => {
        const version = await (await route.fetch()).json();
        await route.fulfill({ json: { ...version, form: 'newer' } });
    };
    const before = async (page: HostGame['page']) => {
        await page.route('**/game.version?*', answer);
        page.on('request', (request) => requests.push(new URL(request.url()).pathname));
    };
    await open({ before });
    await expect.poll(() => requests).toContain('/game.version');
    await game.order({ emit: event });
    await expect.poll(() => game.reported('notice')).toEqual([expect.stringContaining(advice)]);
    await game.order({ emit: 'confirm' });
    await expect.poll(() => game.reported(end)).toEqual([true]);
    expect(requests.filter((path) => /batch|depend|oauth|api/.test(path))).toEqual([]);
    expect(await game.worker.evaluate(() => wx.getStorageInfoSync().keys)).toEqual([]);
});
