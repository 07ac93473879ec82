import { fork } from 'node:child_process';
import { cpSync, mkdtempSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import type { Page } from 'playwright-core';
import { openSchool } from './open_school';

const sources = ['src', 'content', 'server', 'tools', 'package.json', 'package-lock.json', 'tsconfig.json'];

/**
 * Returns the horizontal position of a text that matches `wanted`, and the time, once the text has been drawn at
 * another position than `before`. Returns false until then.
 */
const look = ([wanted, before]: readonly [wanted: string, before?: string]) => {
    const { vdocument, workshop = { frames: 0 } } = globalThis as unknown as {
        vdocument?: { elementMap: { nodeValue?: unknown; getBoundingClientRect(): DOMRect }[] };
        workshop?: { frames: number };
    };
    Object.assign(globalThis, { workshop });
    const element = vdocument?.elementMap.find((one) => new RegExp(wanted).test(String(one?.nodeValue ?? '')));
    const place = element && String(Math.round(element.getBoundingClientRect().x));
    workshop.frames = place && place !== before ? workshop.frames + 1 : 0;
    // Waits for two more frames: the one in which the text is found may have been drawn without it.
    return workshop.frames > 2 && { place, time: Date.now() };
};

/** Waits for a text that matches `wanted`, at another horizontal position than `before`. */
export const find = async (page: Page, wanted: string, before?: string) => {
    const found = await page.waitForFunction(look, [wanted, before] as const, { polling: 'raf', timeout: 60000 });
    return (await found.jsonValue()) as { place: string; time: number };
};

/**
 * Reads frames until three in a row contain magenta, or lack it if `isWanted` is false. Returns the time of the first
 * of these three.
 */
const lookForMagenta = (isWanted: boolean) =>
    new Promise<number>((done, fail) => {
        const frames = _$zu.require('zu_utils/util/frame_mgr').getGlobal();
        const gl = document.querySelector('canvas')!.getContext('webgl')!;
        // Leaves out the top of the screen, where some pictures contain magenta.
        const [width, height] = [gl.drawingBufferWidth, Math.round(gl.drawingBufferHeight * 0.8)];
        const pixels = new Uint8Array(width * height * 4);
        const end = Date.now() + 45_000;
        let times: number[] = [];
        const read = () => {
            gl.readPixels(0, 0, width, height, gl.RGBA, gl.UNSIGNED_BYTE, pixels);
            let count = 0;
            for (let i = 0; i < pixels.length; i += 4) {
                if (Math.min(pixels[i], pixels[i + 2]) > 80 + 3 * pixels[i + 1]) count++;
            }
            const isThere = count > 20;
            times = isThere === isWanted ? [...times, Date.now()] : [];
            if (times.length === 3) done(times[0]);
            else if (Date.now() > end) fail(new Error(`${count} points are magenta`));
            else setTimeout(() => frames.setAfter(read));
        };
        frames.setAfter(read);
    });

/** Waits until magenta is visible, or gone if `isWanted` is false. Returns that time. The school itself has none. */
export const findMagenta = (page: Page, isWanted = true) => page.evaluate(lookForMagenta, isWanted);

/** Stops the clock by day, while the students sit in their classrooms. */
export const stayInLesson = (page: Page) =>
    page.evaluate(() => {
        visit.until(250);
        visit.pause();
    });

/** Opens the game from a server for developers, which runs in an editable copy of the sources. */
export const openWorkshop = async () => {
    const folder = mkdtempSync(join(tmpdir(), 'workshop-'));
    for (const name of sources) cpSync(name, join(folder, name), { recursive: true });
    // Windows lets every user create a junction, but not a symbolic link.
    for (const name of ['node_modules', '.cache']) symlinkSync(resolve(name), join(folder, name), 'junction');
    const server = fork('server/main.ts', ['--port', '0'], {
        cwd: folder,
        execArgv: ['--import', 'tsx'],
        stdio: ['ignore', 'pipe', 'pipe', 'ipc'],
    });
    let output = '';
    for (const stream of [server.stdout!, server.stderr!]) {
        stream.on('data', (text) => {
            output += text;
        });
    }
    const address = await new Promise<string>((done, fail) => {
        server.once('message', (message) => done(String(message)));
        server.once('exit', () => fail(new Error(`the server has ended: ${output}`)));
    });
    const game = await openSchool({ address });
    const restarts: string[] = [];
    game.page.on('console', (line) => line.text().startsWith('The page reloads') && restarts.push(line.text()));
    return {
        ...game,
        /** Logged reason for each reload of the page. */
        restarts,
        /** Returns everything that the server has printed. */
        output: () => output,
        /** Replaces a text in a source file. Returns the time of the change. */
        edit(file: string, from: string, to: string) {
            const path = join(folder, file);
            const text = readFileSync(path, 'utf8');
            if (!text.includes(from)) throw new Error(`${file} has no ${from}`);
            const time = Date.now();
            writeFileSync(path, text.replace(from, to));
            return time;
        },
        write: (file: string, text: string) => writeFileSync(join(folder, file), text),
        async close() {
            await game.close();
            await new Promise((done) => {
                server.removeAllListeners('exit').once('exit', done);
                server.kill();
            });
            rmSync(folder, { recursive: true, force: true });
        },
    };
};
