import { existsSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { build } from 'esbuild';
import { type Browser, chromium, type Page } from 'playwright-core';
import { folderOf } from '../make';
import type { Moment } from './read';

export interface Thing {
    id: string;
    at: [x: number, y: number, z: number];
    turn?: number;
    scale?: [x: number, y: number, z: number];
    /** Clips that have run, one after another, each up to a share of it. */
    moments?: Moment[];
}

export interface Photo {
    things: Thing[];
    /** The ground place in the middle of the picture. */
    at: [x: number, z: number];
    /** Half the height of what is seen. */
    size: number;
    /** Things alone, filling the picture, without ground or shadow. */
    cutout?: boolean;
    width: number;
    height: number;
    pitch?: number;
    yaw?: number;
    /** 0 at noon, 1 at midnight. */
    night?: number;
    background?: string;
    shadowMap?: number;
    /** How deep the light looks into the scene. */
    depth?: number;
}

export interface Counted {
    triangles: number;
    /** Those of meshes that reach into the picture. */
    inView: number;
    calls: number;
}

const page = `<!doctype html><style>body { margin: 0 } canvas { display: block }</style><script src="/page.js"></script>`;

/** A browser that takes photographs of model files with the game's own lights. */
export class Photographer {
    private constructor(
        private readonly browser: Browser,
        private readonly tab: Page,
    ) {}

    /** `files` is the folder below which the models lie as the game loads them. */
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
            executablePath: '/usr/bin/chromium',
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
