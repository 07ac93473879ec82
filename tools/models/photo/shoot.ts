import { existsSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { build } from 'esbuild';
import { type Browser, chromium, type Page } from 'playwright-core';
import { findChromium } from '../../install.mjs';
import { folderOf } from '../make';
import type { Moment } from './read';

export interface Thing {
    id: string;
    at: [x: number, y: number, z: number];
    turn?: number;
    scale?: [x: number, y: number, z: number];
    /** Poses to apply, one after another. */
    moments?: Moment[];
}

export interface Photo {
    things: Thing[];
    /** Ground position in the centre of the picture. */
    at: [x: number, z: number];
    /** Half the height of the visible area. */
    size: number;
    /** Whether the things fill the picture, on a transparent background without shadows. */
    cutout?: boolean;
    width: number;
    height: number;
    pitch?: number;
    yaw?: number;
    /** 0 at noon, 1 at midnight. */
    night?: number;
    background?: string;
    shadowMap?: number;
    /** Length of the space in which shadows are cast, along the sun's rays. */
    depth?: number;
}

export interface Counted {
    triangles: number;
    /** Number of triangles in the meshes that remain after frustum culling. */
    inView: number;
    calls: number;
}

const page = `<!doctype html><style>body { margin: 0 } canvas { display: block }</style><script src="/page.js"></script>`;

/** Renders model files in a browser, with the game's own lights. */
export class Photographer {
    private constructor(
        private readonly browser: Browser,
        private readonly tab: Page,
    ) {}

    /** `files` is the folder with the built models, as the game loads them. */
    static async open(files: string): Promise<Photographer> {
        const { outputFiles } = await build({
            entryPoints: ['tools/models/photo/page.ts'],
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
        const tab = await browser.newPage();
        tab.on('pageerror', (error) => console.error(error.stack));
        tab.on('console', (message) => message.type() === 'error' && console.error(message.text()));
        await tab.route('**/*', async (route) => {
            const { pathname } = new URL(route.request().url());
            if (pathname === '/') return route.fulfill({ contentType: 'text/html', body: page });
            if (pathname === '/page.js') {
                return route.fulfill({ contentType: 'text/javascript', body: outputFiles[0].text });
            }
            const name = pathname.slice('/files/'.length);
            const file = join(files, folderOf(name.replace(/\..*/, '')), name);
            return existsSync(file) ? route.fulfill({ body: await readFile(file) }) : route.fulfill({ status: 404 });
        });
        await tab.goto('http://photo/');
        return new Photographer(browser, tab);
    }

    async take(photo: Photo, path: string): Promise<Counted> {
        const { width, height, cutout } = photo;
        await this.tab.setViewportSize({ width, height });
        const counted = await this.tab.evaluate(
            (order) => (window as unknown as { shoot(photo: Photo): Promise<Counted> }).shoot(order),
            photo,
        );
        await this.tab.screenshot({ path, omitBackground: cutout });
        return counted;
    }

    close(): Promise<void> {
        return this.browser.close();
    }
}
