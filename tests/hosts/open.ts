import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { build } from 'esbuild';
import type { Page, Worker as PageWorker } from 'playwright-core';
import { expect } from 'vitest';
import { addEmptyPage, type Game, openGame } from '../game';
import { findText } from '../open_school';

declare const host: Worker;

interface Options {
    /** Address of the server, if it isn't the one that all tests share. */
    address?: string;
    width?: number;
    height?: number;
    ratio?: number;
    room?: number;
    broken?: Record<string, number>;
    hash?: string;
    maker?: string;
    before?: (page: Page) => Promise<unknown>;
}

export interface HostGame extends Game {
    /** Worker in which the game runs. */
    worker: PageWorker;
    /** Returns the values that the host has reported under this name since its last start. */
    reported<T>(name: string): Promise<T[]>;
    order(orders: Record<string, unknown>): Promise<void>;
    /** Waits for a text on the game's screens, and returns its position. */
    see(text: string): Promise<[x: number, y: number]>;
    /** Starts the game again, with the data that it has stored. */
    restart(): Promise<void>;
    /** Puts a mini-game into the background, where it runs for `time` more milliseconds until its host suspends it. */
    leave(time?: number): Promise<void>;
    /** Brings the mini-game back to the foreground. */
    comeBack(): Promise<void>;
}

const types: Record<string, string> = { js: 'text/javascript', wasm: 'application/wasm', jpg: 'image/jpeg' };

const bundle = async (file: string) => {
    const result = await build({
        entryPoints: [file],
        bundle: true,
        write: false,
        format: 'iife',
        target: 'es2022',
        logLevel: 'error',
    });
    return result.outputFiles[0].text;
};

interface Device {
    ratio: number;
    room: number;
    broken: Record<string, number>;
    hash: string;
    maker: string;
}

/** Runs in the page: starts a worker with the stored data of the one before. */
const startWorker = async (device: Device) => {
    const page = globalThis as unknown as { host?: Worker; reported: Record<string, unknown>[] };
    const before = page.host;
    const keep = () =>
        new Promise<object>((done) => {
            before!.onmessage = ({ data }) => 'storage' in data && done(data);
            before!.postMessage({ keep: true });
        });
    const kept = before ? await keep() : { files: new Map(), storage: new Map() };
    before?.terminate();
    const canvas = document.createElement('canvas');
    Object.assign(canvas, { width: innerWidth * device.ratio, height: innerHeight * device.ratio });
    canvas.style.cssText = 'display: block; width: 100vw; height: 100vh';
    document.body.replaceChildren(canvas);
    const host = new Worker('/host.js');
    page.host = host;
    page.reported = [];
    host.onmessage = ({ data }) => page.reported.push(data);
    host.onerror = (event) => console.error(event.message, event.filename, event.lineno);
    const screen = canvas.transferControlToOffscreen();
    host.postMessage({ start: { ...device, ...kept, canvas: screen, package: `${location.origin}/package` } }, [
        screen,
    ]);
};

/** Starts a built package in a stand-in for its host: a worker that draws on the canvas of an empty page. */
export const openHost = async (script: string, folder: string, options: Options = {}): Promise<HostGame> => {
    const {
        width = 390,
        height = 844,
        ratio = 1,
        room = 200 * 1024 * 1024,
        broken = {},
        hash = '',
        maker = 'wx',
    } = options;
    const worker = await bundle(script);
    /** Ends the request during which a mini-game is suspended. */
    let resume: (() => Promise<void>) | undefined;
    const game = await openGame({
        address: options.address,
        path: '/empty',
        width,
        height,
        before: async (page) => {
            await addEmptyPage(page);
            await page.route('**/host.js', (route) => route.fulfill({ contentType: types.js, body: worker }));
            await page.route('**/package/**', async (route) => {
                if (route.request().url().endsWith('/suspended')) {
                    resume = () => route.fulfill();
                    return;
                }
                const path = new URL(route.request().url()).pathname.slice('/package/'.length);
                const body = await readFile(join(folder, path)).catch(() => undefined);
                if (body) await route.fulfill({ contentType: types[path.split('.').pop()!], body });
                else await route.fulfill({ status: 404 });
            });
            await options.before?.(page);
        },
    });
    const start = async () => {
        const starting = game.page.waitForEvent('worker');
        await game.page.evaluate(startWorker, { ratio, room, broken, hash, maker });
        return starting;
    };
    const reported = <T>(name: string) =>
        game.page.evaluate(
            (key) =>
                (globalThis as unknown as { reported: Record<string, T>[] }).reported
                    .filter((one) => key in one)
                    .map((one) => one[key]),
            name,
        );
    const order = (orders: Record<string, unknown>) => game.page.evaluate((all) => host.postMessage(all), orders);
    const opened: HostGame = {
        ...game,
        worker: await start(),
        reported,
        order,
        async see(text) {
            const find = () => opened.worker.evaluate(findText, text);
            await expect.poll(find, { timeout: 60_000, message: text }).toBeTruthy();
            return (await find())!;
        },
        async restart() {
            opened.worker = await start();
        },
        async leave(time = 500) {
            await order({ emit: 'Hide' });
            await game.page.waitForTimeout(time);
            await order({ suspend: true });
            await expect.poll(() => resume).toBeTruthy();
        },
        async comeBack() {
            await resume?.();
            resume = undefined;
            await order({ emit: 'Show' });
        },
    };
    return opened;
};

/** Whether all files of `laterAssets` are cached. The game loads them after the school has opened. */
export const hasAll = ({ worker }: HostGame) =>
    worker.evaluate(() => {
        const { isLocal } = _$zu.require('zu_sys/load/sign');
        return _$zu.require('app_a/util/setup/preload').laterAssets().flat().every(isLocal);
    });
