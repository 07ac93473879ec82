import { existsSync, statSync } from 'node:fs';
import { mkdir, readdir, readFile, rename, rm, stat, utimes, writeFile } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { build } from 'esbuild';
import { hashOf, type JobData, type Maker, ownMark } from './maker';
import { hashOfSources, stampOf } from './sources';
import { Thread } from './threads';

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

interface Script {
    text: string;
    modules: NonNullable<JobData['modules']>;
}

/** The scripts of makers, each with the files that went into it and when those were written. */
const scripts = new Map<string, { script: Script; stamps: [file: string, stamp?: string][] }>();

/** The maker with everything it imports, as one script that does the job. */
const scriptOf = async (maker: Maker): Promise<Script> => {
    const known = scripts.get(maker.name);
    if (known?.stamps.every(([file, stamp]) => stampOf(file) === stamp)) return known.script;
    const start = Date.now();
    const script = await bundle(maker);
    const files = Object.keys(script.modules);
    const stamps = files.map((file): [string, string?] => [file, stampOf(file)]);
    const times = files.map((file) => statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? start);
    // A file that was written meanwhile may be in the script as it was before.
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

/** Threads of makers that must be quick; they wait for the next job, with all that they have learnt. */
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
    // Nobody may still be writing when a failure is told.
    await Promise.allSettled(shares);
    if (threads !== warmThreads.get(maker.name)) await threads[0].stop();
    return (await Promise.all(shares)).flat();
};

/** Removes all but the latest runs of a maker. */
const tidy = async (folder: string, name: string) => {
    const runs = (await readdir(folder)).filter((entry) => entry.slice(0, entry.lastIndexOf('-')) === name);
    // A draft of another build may have its final name by now.
    const timeOf = (run: string) => stat(join(folder, run)).then(({ mtimeMs }) => mtimeMs, Date.now);
    const times = await Promise.all(runs.map(async (run) => ({ run, time: await timeOf(run) })));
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
const fill = async (out: string, maker: Maker, script: Script, data: Omit<JobData, 'out'>) => {
    const draft = `${out}.${ownMark}`;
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

/** How a maker is to work. */
type Manner = Pick<JobData, 'isLive' | 'isSketch'>;

const runMaker = async (maker: Maker, earlier: Made[], cache: string, manner: Manner): Promise<Made> => {
    const start = Date.now();
    const { name, reads = [], ignores } = maker;
    const made: Record<string, string> = {};
    for (const other of earlier) if (other.folder) made[other.name] = other.folder;
    const data = { name, made, cache: join(cache, 'pieces'), ...manner };
    const keyNow = async () => {
        const script = await scriptOf(maker);
        const sources = hashOfSources(reads, ignores);
        return { script, key: hashOf(script.text, manner.isLive ? 'live' : '', sources, ...Object.values(made)) };
    };
    /** What has been finished before needs no sketch. */
    const folderOf = (key: string) => {
        const finished = join(cache, 'made', `${name}-${key}`);
        return manner.isSketch && !existsSync(finished) ? `${finished}.sketch` : finished;
    };
    try {
        const lacking = earlier.find((other) => !other.folder);
        if (lacking) throw new Error(`needs the files of "${lacking.name}", which could not be made`);
        let isNew = false;
        let out: string;
        for (let { script, key } = await keyNow(); ; ) {
            out = folderOf(key);
            if (existsSync(out)) break;
            isNew = true;
            const [outcome] = await Promise.allSettled([fill(out, maker, script, data)]);
            const after = await keyNow();
            if (after.key === key) {
                if (outcome.status === 'rejected') throw outcome.reason;
                break;
            }
            // Somebody has edited meanwhile: nobody can tell from which sources this was made, or why it failed.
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

/** The last run of each maker that is still under way: it makes one thing after the other, and one sketch. */
const underWay = new Map<string, Promise<unknown>>();

const inTurn = <T>(name: string, isSketch: boolean, task: () => Promise<T>) => {
    const line = isSketch ? `${name} sketch` : name;
    const turn = Promise.resolve(underWay.get(line)).then(task);
    underWay.set(line, turn);
    return turn;
};

/**
 * Starts the makers side by side, each after those that it names. Once the game can be shown the slow ones wait until
 * the others are done, and who comes after them takes their sketch, or else the files that they have made before.
 */
export const startMakers = (makers: Maker[], isLive = false, cache = resolve('.cache')): Run[] => {
    const runs: Run[] = [];
    const files = new Map<string, Made | Promise<Made>>();
    const isShown = makers.every(({ name }) => lastGood.has(name));
    for (const maker of makers) {
        const { name, after = [], slow = false, live = false, sketchers } = maker;
        const earlier = after.map((other) => {
            const made = files.get(other);
            if (!made) throw new Error(`maker "${name}" comes after "${other}", which isn't listed before it`);
            return made;
        });
        const start = (isUrgent: boolean, isSketch = false) => {
            const made = inTurn(name, isSketch, async () => {
                if (!isUrgent) await Promise.all(runs.filter((run) => run.isUrgent).map((run) => run.made));
                return runMaker(maker, await Promise.all(earlier), cache, { isLive: isLive && live, isSketch });
            });
            runs.push({ made, isUrgent });
            return made;
        };
        const waits = isShown && slow;
        if (!waits || sketchers) files.set(name, start(true, waits));
        else files.set(name, { name, folder: lastGood.get(name), warnings: [], time: 0 });
        if (waits) start(false);
    }
    return runs;
};

/** Lets the makers that stay in memory read all sources once, so that the first edit is as quick as those after it. */
export const learnSources = async (makers: Maker[], cache = resolve('.cache')) => {
    for (const maker of makers.filter(({ warm, sketchers }) => warm || sketchers)) {
        const { name, after = [], live, warm } = maker;
        const out = join(cache, 'workers', `${name}.${ownMark}`);
        const learn = async () => {
            if (warmThreads.has(name)) return;
            const made = Object.fromEntries(after.map((other) => [other, lastGood.get(other) ?? '']));
            const data = { name, out, made, cache: join(cache, 'pieces'), isLive: live, isSketch: !warm };
            await mkdir(out, { recursive: true });
            await work(maker, await scriptOf(maker), data);
        };
        // Whatever is wrong has been told by the build itself.
        await inTurn(name, !warm, () => learn().catch(() => {}));
        await rm(out, { recursive: true, force: true });
    }
};
