import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { build } from 'esbuild';
import type { Page } from 'playwright-core';
import { type Game, openGame } from '../game';

declare const host: Worker;

interface Options {
    width?: number;
    height?: number;
    ratio?: number;
    room?: number;
    broken?: Record<string, number>;
    /** Left by an earlier start. */
    kept?: Kept;
    before?: (page: Page) => Promise<unknown>;
}

type Kept = { files: [string, number[]][]; storage: [string, string][] };

export interface HostGame extends Game {
    /** What the host has told since the start. */
    told<T>(name: string): Promise<T[]>;
    order(orders: Record<string, unknown>): Promise<void>;
    keep(): Promise<Kept>;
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

/** Starts a built package in a stand-in for its host: a worker with the canvas of an otherwise empty page. */
export const openHost = async (script: string, folder: string, options: Options = {}): Promise<HostGame> => {
    const { width = 390, height = 844, ratio = 1, room = 200 * 1024 * 1024, broken = {}, kept } = options;
    const worker = await bundle(script);
    const game = await openGame({
        path: '/empty',
        width,
        height,
        before: async (page) => {
            await page.route('**/empty', (route) =>
                route.fulfill({ contentType: 'text/html', body: '<!doctype html><body style="margin:0">' }),
            );
            await page.route('**/host.js', (route) => route.fulfill({ contentType: types.js, body: worker }));
            await page.route('**/package/**', async (route) => {
                const path = new URL(route.request().url()).pathname.slice('/package/'.length);
                const body = await readFile(join(folder, path)).catch(() => undefined);
                if (body) await route.fulfill({ contentType: types[path.split('.').pop()!], body });
                else await route.fulfill({ status: 404 });
            });
            await options.before?.(page);
        },
    });
    await game.page.evaluate(
        ({ ratio, room, broken, kept }) => {
            const canvas = document.createElement('canvas');
            Object.assign(canvas, { width: innerWidth * ratio, height: innerHeight * ratio });
            canvas.style.cssText = 'display: block; width: 100vw; height: 100vh';
            document.body.append(canvas);
            const worker = new Worker('/host.js');
            const told: unknown[] = [];
            worker.onmessage = ({ data }) => told.push(data);
            worker.onerror = (event) => console.error(event.message, event.filename, event.lineno);
            Object.assign(globalThis, { host: worker, told });
            const device = {
                canvas: canvas.transferControlToOffscreen(),
                ratio,
                package: `${location.origin}/package`,
                files: new Map(kept?.files.map(([path, bytes]) => [path, new Uint8Array(bytes)])),
                storage: new Map(kept?.storage),
                room,
                broken,
            };
            worker.postMessage({ start: device }, [device.canvas]);
        },
        { ratio, room, broken, kept },
    );
    const told = <T>(name: string) =>
        game.page.evaluate(
            (key) =>
                (globalThis as unknown as { told: Record<string, T>[] }).told
                    .filter((one) => key in one)
                    .map((one) => one[key]),
            name,
        );
    const order = (orders: Record<string, unknown>) => game.page.evaluate((all) => host.postMessage(all), orders);
    return {
        ...game,
        told,
        order,
        async keep() {
            await order({ keep: true });
            await game.page.waitForFunction(() =>
                (globalThis as unknown as { told: object[] }).told.some((one) => 'storage' in one),
            );
            return game.page.evaluate(() => {
                const all = (
                    globalThis as unknown as {
                        told: { files: Map<string, Uint8Array>; storage: Map<string, string> }[];
                    }
                ).told;
                const { files, storage } = all.find((one) => 'storage' in one)!;
                return { files: [...files].map(([path, bytes]) => [path, [...bytes]]), storage: [...storage] } as never;
            });
        },
    };
};
