import { existsSync } from 'node:fs';
import { mkdir, readdir, readFile, rename, rm, stat, utimes, writeFile } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { Worker } from 'node:worker_threads';
import { build } from 'esbuild';
import { hashOf, type JobData, type Maker } from './maker';
import { hashOfSources } from './sources';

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

/** The maker with everything it imports, as one script that does the job. */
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
        logLevel: 'silent',
    });
    return result.outputFiles[0].text;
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

const runMaker = async (maker: Maker, earlier: Made[], cache: string): Promise<Made> => {
    const start = Date.now();
    const made: Record<string, string> = {};
    for (const { name, folder } of earlier) if (folder) made[name] = folder;
    const folder = (key: string) => join(cache, 'made', `${maker.name}-${key}`);
    try {
        const lacking = earlier.find((other) => !other.folder);
        if (lacking) throw new Error(`needs the files of "${lacking.name}", which could not be made`);
        const script = await bundle(maker);
        const key = hashOf(script, hashOfSources(maker.reads ?? []), ...Object.values(made));
        const out = folder(key);
        const isNew = !existsSync(out);
        if (isNew) {
            const draft = `${out}.${process.pid}`;
            await rm(draft, { recursive: true, force: true });
            await mkdir(draft, { recursive: true });
            try {
                const data = { name: maker.name, out: draft, made, cache: join(cache, 'pieces') };
                await writeFile(join(draft, warningsFile), JSON.stringify(await work(maker, script, data)));
                // Another build may have made the same in the meantime.
                await rename(draft, out).catch((error) => {
                    if (!existsSync(out)) throw error;
                });
            } finally {
                await rm(draft, { recursive: true, force: true });
            }
            await tidy(join(cache, 'made'), maker.name);
        }
        lastGood.set(maker.name, out);
        await utimes(out, new Date(), new Date());
        const warnings = JSON.parse(await readFile(join(out, warningsFile), 'utf8'));
        return { name: maker.name, folder: out, warnings, time: isNew ? Date.now() - start : 0 };
    } catch (error) {
        const text = error instanceof Error ? (error.stack ?? error.message) : String(error);
        return {
            name: maker.name,
            folder: lastGood.get(maker.name),
            error: text,
            warnings: [],
            time: Date.now() - start,
        };
    }
};

export interface Run {
    made: Promise<Made>;
    /** Set when the work is over. */
    result?: Made;
    /** The files as they are now: until the work is over, those of the last good run. */
    folder?: string;
    /** Whether this maker, or one that it comes after, may take long. */
    isSlow: boolean;
}

/** Starts the makers side by side, each after those that it names. */
export const startMakers = (makers: Maker[], cache = resolve('.cache')): Run[] => {
    const runs = new Map<string, Run>();
    for (const maker of makers) {
        const earlier = (maker.after ?? []).map((name) => {
            const run = runs.get(name);
            if (!run) throw new Error(`maker "${maker.name}" comes after "${name}", which isn't listed before it`);
            return run;
        });
        const work = async () => {
            run.result = await runMaker(maker, await Promise.all(earlier.map(({ made }) => made)), cache);
            run.folder = run.result.folder;
            return run.result;
        };
        const isSlow = !!maker.slow || earlier.some((run) => run.isSlow);
        const run: Run = { made: Promise.resolve().then(work), folder: lastGood.get(maker.name), isSlow };
        runs.set(maker.name, run);
    }
    return [...runs.values()];
};
