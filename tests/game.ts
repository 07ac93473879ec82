import { fork } from 'node:child_process';
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join, resolve } from 'node:path';
import { type Browser, chromium, type Page } from 'playwright-core';
import { traceToSources } from '../server/files/trace';
import { findChromium } from '../tools/install.mjs';

const pictureFolder = '.cache/seen';

const run = (module: string, args: string[]) =>
    fork(module, args, { execArgv: ['--import', 'tsx'], stdio: ['ignore', 'ignore', 'inherit', 'ipc'] });

/** Runs a script of the repository to its end. */
export const runToEnd = (module: string, args: string[]) =>
    new Promise<void>((done, fail) => {
        run(module, args).once('exit', (code) =>
            code ? fail(new Error(`${module} ended with code ${code}`)) : done(),
        );
    });

/** Serves the site in the folder `site` until `stop` is called, which removes the folder. */
export const serveSite = async (site: string) => {
    const server = run('server/main.ts', ['--no-build', '--site', site, '--data', `${site}/.data`, '--port', '0']);
    const address = await new Promise<string>((done, fail) => {
        server.once('message', (message) => done(String(message)));
        server.once('exit', (code) => fail(new Error(`the server ended with code ${code}`)));
    });
    return {
        address,
        stop: async () => {
            await new Promise((done) => {
                server.removeAllListeners('exit').once('exit', done);
                server.kill();
            });
            rmSync(site, { recursive: true, force: true });
        },
    };
};

/** Builds the game into a folder of its own and serves it until `stop` is called. */
export const serveGame = async () => {
    const site = mkdtempSync(join(tmpdir(), 'school-'));
    await runToEnd('tools/build/main.ts', ['--site', site]).catch(() => {});
    const served = await serveSite(site);
    process.env.GAME_ADDRESS = served.address;
    process.env.GAME_SITE = site;
    return served;
};

/** Puts a page without the game at "/empty". */
export const addEmptyPage = (page: Page) =>
    page.route('**/empty', (route) =>
        route.fulfill({ contentType: 'text/html', body: '<!doctype html><body style="margin:0">' }),
    );

/** A busy machine can take long for actions in the browser that are usually quick. */
const TIMEOUT_MS = 90_000;

let browser: Promise<Browser> | undefined;

const launch = async () => {
    const executablePath = findChromium();
    if (!executablePath) throw new Error('Chromium is missing: install the package "chromium", or set CHROMIUM');
    return chromium.launch({
        executablePath,
        timeout: TIMEOUT_MS,
        args: [
            // Allow WebGL without a GPU, and running as root.
            ...['--use-angle=swiftshader', '--enable-unsafe-swiftshader', '--ignore-gpu-blocklist', '--no-sandbox'],
            // Lets pages that a test creates itself connect to the server on this machine.
            '--disable-features=LocalNetworkAccessChecks',
        ],
    });
};

export interface Game {
    page: Page;
    /** Uncaught errors and logged errors of the page so far. */
    errors: string[];
    /** Saves a screenshot and returns its path. A `name` without a folder becomes a PNG file in .cache/seen/. */
    picture(name: string): Promise<string>;
    close(): Promise<void>;
}

export interface View {
    address?: string;
    path?: string;
    width?: number;
    height?: number;
    pixelRatio?: number;
    /** Prepares the page before it opens: routes, scripts. */
    before?: (page: Page) => Promise<unknown>;
}

/** Opens the game with empty browser storage, by default in a window of a phone's size. */
export const openGame = async (view: View = {}): Promise<Game> => {
    const { address = process.env.GAME_ADDRESS, path = '/', width = 390, height = 844, pixelRatio = 1 } = view;
    browser ??= launch();
    const context = await (await browser).newContext({ viewport: { width, height }, deviceScaleFactor: pixelRatio });
    context.setDefaultTimeout(TIMEOUT_MS);
    // Functions that tsx has compiled call this helper.
    await context.addInitScript('globalThis.__name = (value) => value;');
    const page = await context.newPage();
    const errors: string[] = [];
    const addError = (text: string) => errors.push(traceToSources(text, process.env.GAME_SITE ?? 'dist'));
    page.on('pageerror', (error) => addError(error.stack ?? error.message));
    page.on('console', (message) => message.type() === 'error' && addError(message.text()));
    await view.before?.(page);
    await page.goto(`${address}${path}`);
    return {
        page,
        errors,
        async picture(name) {
            const file = resolve(name.includes('/') ? name : join(pictureFolder, `${name}.png`));
            mkdirSync(dirname(file), { recursive: true });
            await page.screenshot({ path: file });
            return file;
        },
        close: () => context.close(),
    };
};

export const closeBrowser = async () => {
    await (await browser)?.close();
    browser = undefined;
};
