import { existsSync, statSync } from 'node:fs';
import { mkdir, readdir, readFile, rm, stat, utimes, writeFile } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { build } from 'esbuild';
import { rename } from '../rename';
import { draftSuffix, hashOf, type JobData, type Maker } from './maker';
import { hashOfSources, stampOf } from './sources';
import { Thread } from './threads';

export interface Made {
    name: string;
    /** Folder with the maker's files. After a failure, that of its last good run, if there was one. */
    folder?: string;
    error?: string;
    warnings: string[];
    /** Duration in milliseconds, or 0 if the files existed already. */
    time: number;
}

const KEPT_RUNS = 3;
/** Minimum time between a run's last use and its removal, since another build may still read it. */
const MIN_RUN_AGE_MS = 3 * 60 * 1000;
const PIECE_LIFETIME_MS = 14 * 24 * 3600 * 1000;
const warningsFile = '.warnings.json';

interface Script {
    text: string;
    modules: NonNullable<JobData['modules']>;
}

/** Script of each maker, with the size and time of the source files in it. */
const scripts = new Map<string, { script: Script; stamps: [file: string, stamp?: string][] }>();

/** Bundles the source files of a maker into one script, unless they are the same as last time. */
const scriptOf = async (maker: Maker): Promise<Script> => {
    const known = scripts.get(maker.name);
    if (known?.stamps.every(([file, stamp]) => stampOf(file) === stamp)) return known.script;
    const start = Date.now();
    const script = await bundle(maker);
    const files = Object.keys(script.modules);
    const stamps = files.map((file): [string, string?] => [file, stampOf(file)]);
    const times = files.map((file) => statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? start);
    // A file that was written during the bundling may be in the script with its old content.
    if (times.some((time) => time >= start && time <= Date.now() + 1)) return scriptOf(maker);
    scripts.set(maker.name, { script, stamps });
    return script;
};

const bundle = async (maker: Maker) => {
    const result = await build({
        stdin: {
            contents: `
                import { make } from './${maker.module}';
                import { Job } from './tools/build/maker';
                export const run = (data) => make(new Job(data));`,
            resolveDir: '.',
        },
        bundle: true,
        write: false,
        format: 'cjs',
        platform: 'node',
        target: 'node20',
        packages: 'external',
        sourcemap: 'inline',
        sourcesContent: false,
        metafile: true,
        logLevel: 'silent',
    });
    const files = Object.entries(result.metafile.inputs).filter(([file]) => file !== '<stdin>');
    const modules = files.map(([file, { imports }]) => {
        const own = imports.filter(({ external }) => !external).map(({ path }) => path);
        return [file, { hash: hashOfSources([file]), imports: own }] as const;
    });
    return { text: result.outputFiles[0].text, modules: Object.fromEntries(modules) };
};

/** Threads that keep running between builds, with their caches, by maker. */
const warmThreads = new Map<string, Thread[]>();

const threadsOf = ({ name, warm, slow, sketchers }: Maker, isSketch = false) => {
    if (!warm && !isSketch) return [new Thread(slow && lastGood.has(name))];
    const threads = warmThreads.get(name) ?? Array.from({ length: sketchers ?? 1 }, () => new Thread());
    warmThreads.set(name, threads);
    return threads;
};

const work = async (maker: Maker, { text, modules }: Script, data: JobData) => {
    const threads = threadsOf(maker, data.isSketch);
    const folder = join(data.cache, '..', 'workers');
    const shares = threads.map((thread, i) =>
        thread.work(text, { ...data, modules, share: [i, threads.length] }, folder),
    );
    // Waits for all threads even if one fails: the caller removes the folder in which they write.
    await Promise.allSettled(shares);
    if (threads !== warmThreads.get(maker.name)) await threads[0].stop();
    return (await Promise.all(shares)).flat();
};

/** Removes old runs of a maker. Keeps the latest ones. */
const removeOldRuns = async (folder: string, name: string) => {
    const runs = (await readdir(folder)).filter((entry) => entry.slice(0, entry.lastIndexOf('-')) === name);
    // A run that is gone counts as new: another build may have renamed its draft.
    const timeOf = (run: string) => stat(join(folder, run)).then(({ mtimeMs }) => mtimeMs, Date.now);
    const times = await Promise.all(runs.map(async (run) => ({ run, time: await timeOf(run) })));
    times.sort((a, b) => b.time - a.time);
    const old = times.slice(KEPT_RUNS).filter(({ time }) => time < Date.now() - MIN_RUN_AGE_MS);
    await Promise.all(old.map(({ run }) => rm(join(folder, run), { recursive: true, force: true })));
};

/** Removes cached pieces that no build has used for two weeks. */
export const removeOldPieces = async () => {
    const folder = resolve('.cache/pieces');
    if (!existsSync(folder)) return;
    const files = (await readdir(folder)).map((name) => join(folder, name));
    await Promise.all(
        files.map(async (file) => {
            // Another build may have renamed or removed the file in the meantime.
            const info = await stat(file).catch(() => undefined);
            if (info && info.mtimeMs < Date.now() - PIECE_LIFETIME_MS) await rm(file, { force: true });
        }),
    );
};

const lastGood = new Map<string, string>();

/** Runs the maker in a temporary folder, which becomes `out` once it is complete. */
const fill = async (out: string, maker: Maker, script: Script, data: Omit<JobData, 'out'>) => {
    const draft = `${out}.${draftSuffix}`;
    await mkdir(draft, { recursive: true });
    try {
        const warnings = await work(maker, script, { ...data, out: draft, finalPath: out });
        await writeFile(join(draft, warningsFile), JSON.stringify(warnings));
        // Another build may have made the same folder in the meantime. On Windows, `rename` would retry for seconds.
        if (existsSync(out)) return;
        await rename(draft, out).catch((error) => {
            if (!existsSync(out)) throw error;
        });
    } finally {
        await rm(draft, { recursive: true, force: true });
    }
};

type Mode = Pick<JobData, 'isLive' | 'isSketch'>;

const runMaker = async (maker: Maker, earlier: Made[], cache: string, mode: Mode): Promise<Made> => {
    const start = Date.now();
    const { name, reads = [], ignores } = maker;
    const made: Record<string, string> = {};
    for (const other of earlier) if (other.folder) made[other.name] = other.folder;
    const data = { name, made, cache: join(cache, 'pieces'), ...mode };
    const currentKey = async () => {
        const script = await scriptOf(maker);
        const sources = hashOfSources(reads, ignores);
        return { script, key: hashOf(script.text, mode.isLive ? 'live' : '', sources, ...Object.values(made)) };
    };
    /** Returns the folder for this key. A sketch gets its own one, unless the finished files exist. */
    const folderOf = (key: string) => {
        const finished = join(cache, 'made', `${name}-${key}`);
        return mode.isSketch && !existsSync(finished) ? `${finished}.sketch` : finished;
    };
    try {
        const failed = earlier.find((other) => !other.folder);
        if (failed) throw new Error(`needs the files of "${failed.name}", which could not be made`);
        let isNew = false;
        let out: string;
        for (let { script, key } = await currentKey(); ; ) {
            out = folderOf(key);
            if (existsSync(out)) break;
            isNew = true;
            const [outcome] = await Promise.allSettled([fill(out, maker, script, data)]);
            const after = await currentKey();
            if (after.key === key) {
                if (outcome.status === 'rejected') throw outcome.reason;
                break;
            }
            // The sources have changed during the run. Its files or its error may belong to either state, so run again.
            await rm(out, { recursive: true, force: true });
            ({ script, key } = after);
        }
        if (isNew) await removeOldRuns(join(cache, 'made'), name);
        lastGood.set(name, out);
        await utimes(out, new Date(), new Date());
        const warnings = JSON.parse(await readFile(join(out, warningsFile), 'utf8'));
        return { name, folder: out, warnings, time: isNew ? Date.now() - start : 0 };
    } catch (error) {
        const text = error instanceof Error ? (error.stack ?? error.message) : String(error);
        return { name, folder: lastGood.get(name), error: text, warnings: [], time: Date.now() - start };
    }
};

/** Returns the folder of the last good run of each maker. */
export const currentFolders = () => [...lastGood.values()];

export interface Run {
    made: Promise<Made>;
    /** Whether the next update of the game waits for this run. Other runs are slow, and start after the urgent ones. */
    isUrgent: boolean;
}

/** Last task in the queue of each maker, and in that of its sketches. Tasks of one queue run one after the other. */
const lastTasks = new Map<string, Promise<unknown>>();

const enqueue = <T>(name: string, isSketch: boolean, task: () => Promise<T>) => {
    const queue = isSketch ? `${name} sketch` : name;
    const result = Promise.resolve(lastTasks.get(queue)).then(task);
    lastTasks.set(queue, result);
    return result;
};

/**
 * Starts the makers in parallel, each after those in its `after`. After a first complete build, slow makers wait until
 * the others are done, and the makers after a slow one use its sketch or the files of its last run.
 */
export const startMakers = (makers: Maker[], isLive = false, cache = resolve('.cache')): Run[] => {
    const runs: Run[] = [];
    const files = new Map<string, Made | Promise<Made>>();
    const isBuilt = makers.every(({ name }) => lastGood.has(name));
    for (const maker of makers) {
        const { name, after = [], slow = false, live = false, sketchers } = maker;
        const earlier = after.map((other) => {
            const made = files.get(other);
            if (!made) throw new Error(`maker "${name}" comes after "${other}", which isn't listed before it`);
            return made;
        });
        const start = (isUrgent: boolean, isSketch = false) => {
            const made = enqueue(name, isSketch, async () => {
                if (!isUrgent) await Promise.all(runs.filter((run) => run.isUrgent).map((run) => run.made));
                return runMaker(maker, await Promise.all(earlier), cache, { isLive: isLive && live, isSketch });
            });
            runs.push({ made, isUrgent });
            return made;
        };
        const isDeferred = isBuilt && slow;
        if (!isDeferred || sketchers) files.set(name, start(true, isDeferred));
        else files.set(name, { name, folder: lastGood.get(name), warnings: [], time: 0 });
        if (isDeferred) start(false);
    }
    return runs;
};

/**
 * Runs the makers whose threads keep running, unless they have run already, to fill their caches. The first edit is
 * then as quick as later ones.
 */
export const warmUp = async (makers: Maker[]) => {
    const cache = resolve('.cache');
    for (const maker of makers.filter(({ warm, sketchers }) => warm || sketchers)) {
        const { name, after = [], live, warm } = maker;
        const out = join(cache, 'workers', `${name}.${draftSuffix}`);
        const run = async () => {
            if (warmThreads.has(name)) return;
            const made = Object.fromEntries(after.map((other) => [other, lastGood.get(other) ?? '']));
            const data = { name, out, made, cache: join(cache, 'pieces'), isLive: live, isSketch: !warm };
            await mkdir(out, { recursive: true });
            await work(maker, await scriptOf(maker), data);
        };
        // Ignores errors: the build itself reports them.
        await enqueue(name, !warm, () => run().catch(() => {}));
        await rm(out, { recursive: true, force: true });
    }
};
