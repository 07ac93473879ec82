/*
 * Runs the whole game in a browser and checks that the school opens, keeps its state over a reload
 * and copes with failures. Each test opens its own game and stores it in `game`, which the helpers
 * read and `afterEach` closes, so it must be assigned before a helper is called. State is read
 * inside the page, through `visit` and the game's modules. Failures come from blocked requests, a
 * cut connection, a lost context or changed browser storage. The game runs on while it is watched,
 * so results that need time are polled.
 */
import type { Page, WebSocketRoute } from 'playwright-core';
import { afterAll, afterEach, describe, expect, it, vi } from 'vitest';
import { addEmptyPage, closeBrowser, type Game } from './game';
import { enterSchool, openPage, openSchool, seeText } from './open_school';

// Pages draw without a GPU here, and other tests may run at the same time.
vi.setConfig({ testTimeout: 240000, hookTimeout: 60000 });

let game: Game;

const see = () => game.page.evaluate(() => visit.see());
const places = async () => new Map(await game.page.evaluate(() => [...visit.places()]));
const pass = (milliseconds: number) => game.page.waitForTimeout(milliseconds);

/** Returns the visible students whose animation matches `doing`. */
const findStudents = (doing: string) =>
    game.page.evaluate((wanted) => {
        const { modelMap } = _$zu.require('app_b/constant/scene_data').SchoolScene.recycle.optModel;
        const isFound = (name: string) => {
            const { isEnabled, animOpt } = modelMap.get(name).model;
            // A student without an animation is tested as the text `undefined`. The pattern `.`
            // therefore finds every enabled student, while `^sit` finds only those whose animation
            // begins that way.
            return name.includes('$mod_student') && isEnabled && new RegExp(wanted).test(animOpt?.animName);
        };
        // Sorted, so that lists from before and after a reload can be compared.
        return [...modelMap.keys()].filter(isFound).sort();
    }, doing);

const setHidden = (isHidden: boolean) =>
    game.page.evaluate((hidden) => {
        // Puts a property on the document itself, which hides the browser's own one. It must be
        // configurable, or the second call couldn't change it back.
        Object.defineProperty(document, 'hidden', { value: hidden, configurable: true });
        // The browser sends this event only when the visibility really changes, so it has to be
        // sent by hand.
        document.dispatchEvent(new Event('visibilitychange'));
    }, isHidden);

afterEach(() => game.close());
afterAll(closeBrowser);

describe('the school', () => {
    it('opens for a new player, runs, and is the same after a reload', async () => {
        game = await openSchool();
        await pass(4000);
        await game.picture('school-morning');
        const [before, there] = [await see(), await places()];
        // Counts places that differ from those in `there`. Someone who wasn't there before counts
        // as well, because no text equals `undefined`.
        const countMoved = async () =>
            [...(await places())].filter(([name, place]) => place.join() !== there.get(name)?.join()).length;
        await expect.poll(countMoved).toBeGreaterThan(5);
        expect((await see()).frame).toBeGreaterThan(before.frame);

        await game.page.evaluate(() => visit.until(250));
        await pass(2000);
        await game.picture('school-lesson');
        await expect.poll(async () => (await findStudents('^sit')).length).toBeGreaterThan(20);
        // Taken right before the reload, as the state that the school has to come back with.
        const [left, seated] = [await see(), await findStudents('^sit')];
        await game.page.reload();
        await enterSchool(game.page);
        const back = await see();
        await pass(3000);
        await game.picture('school-lesson-again');
        await expect.poll(() => findStudents('^sit')).toEqual(seated);
        // Frame and time go on after the reload, so they are filled in from `back` and can't fail
        // here. Everything else must be equal.
        expect(back).toEqual({ ...left, frame: back.frame, time: back.time });
        // No game time is lost when the page is closed.
        expect(back.frame).toBeGreaterThanOrEqual(left.frame);
        // The school may have run on a little before it is read. If it was left at frame 5000, it
        // must come back between 5000 and 5599.
        expect(back.frame).toBeLessThan(left.frame + 600);

        await setHidden(true);
        const asleep = await see();
        await pass(1500);
        // The comparison includes the frame, so a hidden page must stand still completely, not
        // just run slower.
        expect(await see()).toEqual(asleep);
        await setHidden(false);
        await expect.poll(async () => (await see()).frame).toBeGreaterThan(asleep.frame);
        expect(game.errors).toEqual([]);
    });

    it('is empty after a reload at night, and fills again in the morning', async () => {
        game = await openSchool();
        await game.page.evaluate(() => visit.until(700));
        await pass(1000);
        await game.page.reload();
        await enterSchool(game.page);
        // The pattern `.` accepts any animation, so this waits until no student is visible at all.
        await expect.poll(() => findStudents('.')).toEqual([]);
        await game.page.evaluate(() => visit.until(250));
        await expect.poll(async () => (await findStudents('^sit')).length).toBeGreaterThan(20);
    });

    it('moves when it is dragged', async () => {
        game = await openSchool();
        const camera = () =>
            game.page.evaluate(() => {
                const { x, z } = _$zu.require('app_b/constant/scene_data').SchoolScene.camera.position;
                return [x, z];
            });
        const [x, z] = await camera();
        await game.page.mouse.move(200, 400);
        await game.page.mouse.down();
        // Drags 60 pixels to the right and 80 down, a way of 100 pixels, in five moves instead of
        // one jump.
        await game.page.mouse.move(260, 480, { steps: 5 });
        await game.page.mouse.up();
        const wayOfCamera = async () => {
            const [newX, newZ] = await camera();
            // The distance over the ground in units of the scene. The direction of the movement
            // isn't checked.
            return Math.hypot(newX - x, newZ - z);
        };
        await expect.poll(wayOfCamera).toBeGreaterThan(1);
    });
});

it('the school opens without an account or connection, and recognizes the player later', async () => {
    const requests: string[] = [];
    const env = { new_school: false, next_exec: [['app_a/util/setup', 'init1']] };
    game = await openPage({
        before: async (page) => {
            // Runs before the page's own scripts and again after the reload, so both visits start
            // with the same `env`.
            await page.addInitScript(`window.winit = { env: ${JSON.stringify(env)} };`);
            // Only collects addresses and blocks nothing. The list must still be empty at the end,
            // as must the list of connections that the next line adds to.
            page.on('request', (request) => request.url().includes('/api/sso/') && requests.push(request.url()));
            page.on('websocket', (connection) => requests.push(connection.url()));
        },
    });
    const findPlayer = async () => {
        await enterSchool(game.page);
        return game.page.evaluate(() => _$zu.require('zu_common/store/local_store').get('$local_uid'));
    };
    const player = await findPlayer();
    await game.page.reload();
    // The type is checked too, because two missing numbers would also be equal. The second
    // `findPlayer` runs after the reload and waits for the school to open again.
    expect([typeof player, await findPlayer()]).toEqual(['number', player]);
    expect([requests, game.errors]).toEqual([[], []]);
});

describe('the school handles failures', () => {
    it('failed sign-in: a notice offers another try', async () => {
        let isBroken = true;
        game = await openPage({
            // `isBroken` is read at each request, so changing the variable is enough to let later
            // attempts through.
            before: (page) => page.route(/\/api\/sso\//, (route) => (isBroken ? route.abort() : route.continue())),
        });
        const again = game.page.getByText('再试一次', { exact: true });
        // The next attempt begins by itself. If it succeeded before the tap, the button would be gone.
        await again.click();
        isBroken = false;
        await enterSchool(game.page);
    });

    it('missing package: a message is shown until it has loaded', async () => {
        let isBroken = true;
        game = await openPage({
            before: (page) => page.route(/\/batch.*app_b/, (route) => (isBroken ? route.abort() : route.continue())),
        });
        await seeText(game.page, '有些东西没有送到学校，请检查网络。');
        await game.picture('school-download');
        // Nothing is tapped or reloaded after this, so the school can open only if the page asks
        // for the package again by itself.
        isBroken = false;
        await enterSchool(game.page);
    });

    it('lost connection: a message is shown, and the school runs on', async () => {
        let connection: WebSocketRoute | undefined;
        let isCut = false;
        // Handed over as `before`, since a route catches only sockets that are opened after it was
        // set.
        const watchConnection = (page: Page) =>
            page.routeWebSocket(/\/mqtt/, (socket) => {
                // While the connection is cut, new attempts are closed at once. Otherwise they are
                // passed on to the server.
                if (isCut) socket.close();
                else socket.connectToServer();
                // Keeps the latest socket, which is the one to close below.
                connection = socket;
            });
        game = await openSchool({ before: watchConnection });
        // Set before the socket is closed, or a quick new attempt could get through and the
        // message might not appear.
        isCut = true;
        await connection?.close();
        await seeText(game.page, '网络断开了，学校照常上课。');
        await game.picture('school-offline');
        // Read while offline and compared once the connection is back, to show that the school
        // didn't stop.
        const { frame } = await see();
        isCut = false;
        await seeText(game.page, '网络恢复了。');
        expect((await see()).frame).toBeGreaterThan(frame);
    });

    it('unknown account: the school opens as before', async () => {
        game = await openSchool();
        const { people } = await see();
        const forged = () =>
            game.page.evaluate(async () => {
                const { get, write } = _$zu.require('zu_common/store/local_store');
                const certificate = JSON.parse(await get('ssoClient'));
                // Imitates a certificate from another server, for an account that doesn't exist here.
                Object.assign(certificate, { user: '123456789', uuid: 'nobody', serSign: '00' });
                // Only the three fields above change, and the rest of the certificate stays as it
                // was. The game meets it at the reload that follows.
                await write('ssoClient', JSON.stringify(certificate));
            });
        await forged();
        await game.page.reload();
        await enterSchool(game.page);
        expect((await see()).people).toEqual(people);
    });

    it('lost WebGL context: a notice offers to open the school again', async () => {
        game = await openSchool();
        const { people } = await see();
        await game.page.evaluate(() => {
            // Returns the context that the game already uses, so losing it here affects the game
            // itself.
            const gl = document.querySelector('canvas')!.getContext('webgl')!;
            gl.getExtension('WEBGL_lose_context')!.loseContext();
        });
        const again = game.page.getByText('回到学校');
        await again.waitFor();
        // The school is stopped, and nothing is drawn behind the notice.
        const rest = await game.page.evaluate(async () => {
            const gl = document.querySelector('canvas')!.getContext('webgl')!;
            const { frame } = visit.see();
            let drawn = 0;
            // Hides the context's own method, so that calls are counted instead of carried out.
            // Together with the frame number, this shows over one second whether anything still
            // runs.
            gl.clear = () => void drawn++;
            await new Promise((done) => setTimeout(done, 1000));
            return [visit.see().frame - frame, drawn];
        });
        expect(rest).toEqual([0, 0]);
        // Until the page has reloaded, the old school still seems to be open.
        await Promise.all([game.page.waitForEvent('load'), again.click()]);
        await enterSchool(game.page);
        expect((await see()).people).toEqual(people);
    });

    it('damaged save: a notice is shown, and a new school opens', async () => {
        game = await openSchool();
        await pass(500);
        // Uses a page without the game: a running game could overwrite the damaged save.
        await addEmptyPage(game.page);
        // This address has the same origin as the game, so the page reaches the same databases.
        await game.page.goto(`${process.env.GAME_ADDRESS}/empty`);
        await game.page.evaluate(async () => {
            // Turns a database request into a promise that settles with its result or error.
            const done = <T>(request: IDBRequest<T>) =>
                new Promise<T>((resolve, reject) => {
                    request.onsuccess = () => resolve(request.result);
                    request.onerror = () => reject(request.error);
                });
            // Without a version number, the existing database is opened as it is. If the game
            // hadn't created it yet, the store would be missing and the next line would throw.
            const save = await done(indexedDB.open('loc2'));
            // Replaces the entry `snap` by 50 zero bytes, so the game finds a save that is there
            // but can't be read.
            await done(save.transaction('save2', 'readwrite').objectStore('save2').put(new Uint8Array(50), 'snap'));
            save.close();
        });
        await game.page.goto(`${process.env.GAME_ADDRESS}`);
        const goOn = game.page.getByText('进入学校', { exact: true });
        await goOn.waitFor();
        await game.picture('school-damaged');
        await goOn.click();
        // After the tap, the school must open although the old save couldn't be used.
        await enterSchool(game.page);
    });
});
