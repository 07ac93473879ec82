import { existsSync, statSync } from 'node:fs';
import { mkdir, readdir, readFile, rename, rm, stat, utimes, writeFile } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { Worker } from 'node:worker_threads';
import { build } from 'esbuild';
import { hashOf, type JobData, type Maker } from './maker';
import { hashOfSources, stampOf } from './sources';

export interface Made {
    name: string;
    /** The maker's files; after a failure those of its last good run, if there was one. */
    folder?: string;
    error?: string;
    warnings: string[];
    /** Milliseconds that the work took; 0 when nothing had changed. */
    time: number;
}

const keptRuns = 3;
/** Another build may still be reading a run that is younger. */
const safeAge = 3 * 60 * 1000;
const pieceLife = 14 * 24 * 3600 * 1000;
const warningsFile = '.warnings.json';

/** The scripts of makers, each with the files that went into it and when those were written. */
const scripts = new Map<string, { text: string; stamps: [file: string, stamp?: string][] }>();

/** The maker with everything it imports, as one script that does the job. */
const scriptOf = async (maker: Maker) => {
    const known = scripts.get(maker.name);
    if (known?.stamps.every(([file, stamp]) => stampOf(file) === stamp)) return known.text;
    const start = Date.now();
    const { text, files } = await bundle(maker);
    // A file that was written meanwhile may be in the script as it was before.
    const isSettled = files.every((file) => (statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? start) < start);
    if (isSettled) scripts.set(maker.name, { text, stamps: files.map((file) => [file, stampOf(file)]) });
    return text;
};

const bundle = async (maker: Maker) => {
    const result = await build({
        stdin: {
            contents: `
                import { parentPort } from 'node:worker_threads';
                import { make } from './${maker.module}';
                import { Job } from './tools/build/maker';
                parentPort.on('message', async (data) => {
                    try {
                        await make(new Job(data));
                        parentPort.postMessage({ done: true });
                    } catch (error) {
                        parentPort.postMessage({ done: true, error });
                    }
                });`,
            resolveDir: '.',
        },
        bundle: true,
        write: false,
        format: 'esm',
        platform: 'node',
        target: 'node20',
        packages: 'external',
        sourcemap: 'inline',
        sourcesContent: false,
        metafile: true,
        logLevel: 'silent',
    });
    const files = Object.keys(result.metafile.inputs).filter((file) => file !== '<stdin>');
    return { text: result.outputFiles[0].text, files };
};

interface Message {
    warning?: string;
    done?: true;
    error?: unknown;
}

/** Workers of makers that must be quick; they wait for the next job, with all that they have learnt. */
const warmWorkers = new Map<string, { script: string; worker: Worker }>();

const startWorker = async (maker: Maker, script: string, folder: string) => {
    const warm = warmWorkers.get(maker.name);
    if (warm?.script === script) return warm.worker;
    warm?.worker.terminate();
    const file = join(folder, `${maker.name}.${process.pid}.mjs`);
    await mkdir(folder, { recursive: true });
    await writeFile(file, script);
    const worker = new Worker(pathToFileURL(file), { execArgv: ['--enable-source-maps'] });
    // The first answer proves that the script has been read.
    worker.once('message', () => rm(file, { force: true }));
    if (maker.warm) warmWorkers.set(maker.name, { script, worker });
    worker.on('error', () => warmWorkers.delete(maker.name));
    return worker;
};

const work = async (maker: Maker, script: string, data: JobData) => {
    const worker = await startWorker(maker, script, join(data.cache, '..', 'workers'));
    const warnings: string[] = [];
    worker.ref();
    await new Promise<void>((done, fail) => {
        worker.removeAllListeners('exit');
        worker.once('exit', (code) => fail(new Error(`${data.name} ended with code ${code}`)));
        worker.once('error', fail);
        const listen = ({ warning, done: isDone, error }: Message) => {
            if (warning) warnings.push(warning);
            if (!isDone) return;
            worker.off('message', listen);
            worker.off('error', fail);
            if (error) fail(error);
            else done();
        };
        worker.on('message', listen);
        worker.postMessage(data);
    });
    worker.unref();
    if (!maker.warm) await worker.terminate();
    return warnings;
};

/** Removes all but the latest runs of a maker. */
const tidy = async (folder: string, name: string) => {
    const runs = (await readdir(folder)).filter((entry) => entry.slice(0, entry.lastIndexOf('-')) === name);
    const times = await Promise.all(runs.map(async (run) => ({ run, time: (await stat(join(folder, run))).mtimeMs })));
    times.sort((a, b) => b.time - a.time);
    const old = times.slice(keptRuns).filter(({ time }) => time < Date.now() - safeAge);
    await Promise.all(old.map(({ run }) => rm(join(folder, run), { recursive: true, force: true })));
};

/** Removes single pieces that no build has asked for in a long time. */
export const forgetOldPieces = async (folder = resolve('.cache/pieces')) => {
    if (!existsSync(folder)) return;
    const files = (await readdir(folder)).map((name) => join(folder, name));
    await Promise.all(
        files.map(async (file) => {
            // A draft of another build may have its name by now.
            const info = await stat(file).catch(() => undefined);
            if (info && info.mtimeMs < Date.now() - pieceLife) await rm(file, { force: true });
        }),
    );
};

const lastGood = new Map<string, string>();

/** Does the work into `out`, a folder that nobody sees before it is whole. */
const fill = async (out: string, maker: Maker, script: string, data: Omit<JobData, 'out'>) => {
    const draft = `${out}.${process.pid}`;
    await rm(draft, { recursive: true, force: true });
    await mkdir(draft, { recursive: true });
    try {
        const warnings = await work(maker, script, { ...data, out: draft, place: out });
        await writeFile(join(draft, warningsFile), JSON.stringify(warnings));
        // Another build may have made the same in the meantime.
        await rename(draft, out).catch((error) => {
            if (!existsSync(out)) throw error;
        });
    } finally {
        await rm(draft, { recursive: true, force: true });
    }
};

const runMaker = async (maker: Maker, earlier: Made[], cache: string, isLive: boolean): Promise<Made> => {
    const start = Date.now();
    const { name, reads = [], ignores } = maker;
    const made: Record<string, string> = {};
    for (const other of earlier) if (other.folder) made[other.name] = other.folder;
    const data = { name, made, cache: join(cache, 'pieces'), isLive };
    const keyNow = async () => {
        const script = await scriptOf(maker);
        const sources = hashOfSources(reads, ignores);
        return { script, key: hashOf(script, isLive ? 'live' : '', sources, ...Object.values(made)) };
    };
    try {
        const lacking = earlier.find((other) => !other.folder);
        if (lacking) throw new Error(`needs the files of "${lacking.name}", which could not be made`);
        let isNew = false;
        let out: string;
        for (let { script, key } = await keyNow(); ; ) {
            out = join(cache, 'made', `${name}-${key}`);
            if (existsSync(out)) break;
            isNew = true;
            await fill(out, maker, script, data);
            const after = await keyNow();
            if (after.key === key) break;
            // Somebody has edited meanwhile: nobody can tell from which sources this was made.
            await rm(out, { recursive: true, force: true });
            ({ script, key } = after);
        }
        if (isNew) await tidy(join(cache, 'made'), name);
        lastGood.set(name, out);
        await utimes(out, new Date(), new Date());
        const warnings = JSON.parse(await readFile(join(out, warningsFile), 'utf8'));
        return { name, folder: out, warnings, time: isNew ? Date.now() - start : 0 };
    } catch (error) {
        const text = error instanceof Error ? (error.stack ?? error.message) : String(error);
        return { name, folder: lastGood.get(name), error: text, warnings: [], time: Date.now() - start };
    }
};

/** What the game consists of just now. */
export const currentFolders = () => [...lastGood.values()];

export interface Run {
    made: Promise<Made>;
    /** Whether somebody waits for it who wants to see an edit. */
    isUrgent: boolean;
}

/** The last run of each maker that is still under way: one makes a thing after the other. */
const underWay = new Map<string, Promise<unknown>>();

/**
 * Starts the makers side by side, each after those that it names. Once the game can be shown the slow ones wait until
 * the others are done, and who comes after them takes the files that they have made before.
 */
export const startMakers = (makers: Maker[], isLive = false, cache = resolve('.cache')): Run[] => {
    const runs = new Map<string, Run>();
    const isShown = makers.every(({ name }) => lastGood.has(name));
    const settled = (list: Run[]) => Promise.all(list.map(({ made }) => made));
    for (const maker of makers) {
        const { name, after = [], slow = false, live = false } = maker;
        const earlier = after.map((other) => {
            const run = runs.get(other);
            if (!run) throw new Error(`maker "${name}" comes after "${other}", which isn't listed before it`);
            if (!isShown || run.isUrgent) return run.made;
            return { name: other, folder: lastGood.get(other), warnings: [], time: 0 };
        });
        const before = underWay.get(name);
        const work = async () => {
            if (isShown && slow) await settled([...runs.values()].filter(({ isUrgent }) => isUrgent));
            await before;
            const result = await runMaker(maker, await Promise.all(earlier), cache, isLive && live);
            if (underWay.get(name) === run.made) underWay.delete(name);
            return result;
        };
        const run: Run = { made: Promise.resolve().then(work), isUrgent: !isShown || !slow };
        underWay.set(name, run.made);
        runs.set(name, run);
    }
    return [...runs.values()];
};

/** Lets the makers that stay in memory read all sources once, so that the first edit is as quick as those after it. */
export const learnSources = async (makers: Maker[], cache = resolve('.cache')) => {
    for (const maker of makers.filter(({ warm }) => warm)) {
        const { name, after = [], live } = maker;
        await underWay.get(name);
        if (warmWorkers.has(name)) continue;
        const made = Object.fromEntries(after.map((other) => [other, lastGood.get(other) ?? '']));
        const out = join(cache, 'workers', `${name}.${process.pid}`);
        const learn = async () => {
            await mkdir(out, { recursive: true });
            await work(maker, await scriptOf(maker), { name, out, made, cache: join(cache, 'pieces'), isLive: live });
        };
        // Whatever is wrong has been told by the build itself.
        const learning = learn()
            .catch(() => {})
            .finally(() => rm(out, { recursive: true, force: true }));
        underWay.set(name, learning);
        await learning;
        if (underWay.get(name) === learning) underWay.delete(name);
    }
};
