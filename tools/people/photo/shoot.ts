import { existsSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { movements } from 'content/people/movements';
import { people as everybody } from 'content/people/people';
import type { PersonModel } from 'content/people/person';
import { skeleton } from 'content/people/skeleton';
import { bakePoses } from 'engine/crowd/bake';
import type { Clip } from 'engine/crowd/body';
import { build } from 'esbuild';
import { chromium, type Page } from 'playwright-core';
import { findChromium } from '../../install.mjs';
import { folderOf } from '../../models/make';
import { makeModels } from '../../models/photo/files';
import { figureOf } from '../figure';

type Place = [x: number, y: number, z: number];

export interface Photo {
    people: { id: string; clip?: string; phase?: number; at: Place; turn?: number }[];
    things?: { id: string; at: Place; turn?: number }[];
    at: Place;
    /** Half the height of the visible area. */
    size: number;
    width: number;
    height: number;
    pitch?: number;
    yaw?: number;
    night?: number;
    background?: string;
    /** Whether the background is transparent. */
    cutout?: boolean;
    /** Imitates a GPU without textures in vertex shaders and without instancing. */
    weakGpu?: boolean;
}

interface Studio {
    people?: Record<string, () => PersonModel>;
    /** Additional movements of all people. */
    clips?: Record<string, (build: string) => Clip>;
    withFurniture?: boolean;
}

const html =
    '<!doctype html><style>body { margin: 0 } canvas { display: block }</style><script src="/page.js"></script>';

/** Opens a page that renders people in any pose, with the game's own lights and, if `withFurniture`, its furniture. */
export async function openStudio({ people = everybody, clips = {}, withFurniture = false }: Studio = {}) {
    const trades = Object.entries(movements).map(([trade, { build, clips: own }]) => {
        const further = Object.entries(clips).map(([name, create]) => [name, create(build)]);
        return [trade, { build, clips: { ...own, ...Object.fromEntries(further) } }];
    });
    const cast = {
        skeleton,
        table: bakePoses(skeleton, Object.fromEntries(trades)),
        figures: Object.entries(people).map(([id, create]) => figureOf(id, create(), people === everybody)),
    };
    const models = withFurniture ? await makeModels() : '';
    const { outputFiles } = await build({
        entryPoints: ['tools/people/photo/page.ts'],
        bundle: true,
        write: false,
        format: 'iife',
        tsconfig: 'tsconfig.json',
        ignoreAnnotations: true,
    });
    const browser = await chromium.launch({
        executablePath: findChromium(),
        args: ['--use-angle=swiftshader', '--enable-unsafe-swiftshader', '--ignore-gpu-blocklist'],
    });
    const page: Page = await browser.newPage();
    page.on('pageerror', (error) => console.error(error.stack));
    page.on('console', (message) => message.type() === 'error' && console.error(message.text()));
    // Functions that tsx has compiled call this helper.
    await page.addInitScript('globalThis.__name = (value) => value;');
    await page.route('**/*', async (route) => {
        const { pathname } = new URL(route.request().url());
        if (pathname === '/') return route.fulfill({ contentType: 'text/html', body: html });
        if (pathname === '/page.js')
            return route.fulfill({ contentType: 'text/javascript', body: outputFiles[0].text });
        const name = pathname.slice('/files/'.length);
        const file = join(models, folderOf(name.replace(/\..*/, '')), name);
        return existsSync(file) ? route.fulfill({ body: await readFile(file) }) : route.fulfill({ status: 404 });
    });
    await page.goto('http://photo/');
    await page.evaluate((sent) => {
        Object.assign(window, { cast: sent });
    }, cast);
    return {
        cast,
        async take(photo: Photo, path: string): Promise<number> {
            const { width, height } = photo;
            await page.setViewportSize({ width, height });
            const triangles = await page.evaluate(
                (order) =>
                    (window as never as { shoot(a: unknown, b: unknown): Promise<number> }).shoot(
                        order,
                        (window as never as { cast: unknown }).cast,
                    ),
                photo,
            );
            await page.screenshot({ path, omitBackground: photo.cutout });
            return triangles;
        },
        close: () => browser.close(),
    };
}
