import { watch } from 'node:fs';
import { parseArgs } from 'node:util';
import { makers } from './makers';
import { forgetOldPieces, learnSources, type Made, startMakers } from './run';
import { assemble } from './site';

const { values } = parseArgs({
    options: { site: { type: 'string', default: 'dist' }, watch: { type: 'boolean', default: false } },
});

/** What whoever started the builder hears each time the game has been brought out. */
export interface BuildNews {
    changed: string[];
}

const settleTime = 40;
/** Whoever has started the game wants to see it first. */
const learningDelay = 8000;

let told = new Set<string>();

const troubleOf = (results: Made[]) =>
    results.flatMap(({ name, error, warnings }) => [
        ...(error ? [`✗ ${name}: ${error}`] : []),
        ...warnings.map((warning) => `! ${warning}`),
    ]);

/** Prints what is wrong, but not the same again after every edit. */
const tellTrouble = (results: Made[]) => {
    for (const line of troubleOf(results)) {
        if (!told.has(line)) console.error(line);
        told.add(line);
    }
};

/** After an edit the game is shown as soon as the quick makers are done; what the slow ones make follows. */
const build = async () => {
    const start = Date.now();
    const runs = startMakers(makers, values.watch);
    const published = new Set<Made>();

    const publish = async () => {
        const news = runs.flatMap(({ result }) => (result && !published.has(result) ? result : []));
        for (const result of news) published.add(result);
        tellTrouble(news);
        const folders = runs.flatMap(({ folder }) => folder ?? []);
        const { changed, gone, count } = await assemble(folders, values.site);
        const worked = news.filter(({ time }) => time).map(({ name, time }) => `${name} ${(time / 1000).toFixed(1)} s`);
        if (worked.length) {
            const time = ((Date.now() - start) / 1000).toFixed(1);
            console.log(`Built in ${time} s (${worked.join(', ')}): ${changed.length} of ${count} files are new.`);
        }
        tell({ changed: [...changed, ...gone] });
    };

    if (runs.every(({ folder }) => folder)) {
        await Promise.all(runs.map(({ soon }) => soon));
        if (runs.some(({ result }) => !result)) await publish();
    }
    const results = await Promise.all(runs.map(({ made }) => made));
    await publish();
    told = new Set(troubleOf(results));
    return results.every(({ error }) => !error);
};

const tell = (news: BuildNews) => process.send?.(news);

const watchSources = () => {
    let timer: NodeJS.Timeout | undefined;
    let running: Promise<unknown> = Promise.resolve();
    const rebuild = () => {
        clearTimeout(timer);
        timer = setTimeout(() => {
            running = running.then(build).catch((error) => console.error(error));
        }, settleTime);
    };
    for (const folder of ['src', 'content', 'tools']) watch(folder, { recursive: true }, rebuild);
    setTimeout(() => {
        running = running.then(() => learnSources(makers)).catch((error) => console.error(error));
    }, learningDelay);
};

const isGood = await build();
await forgetOldPieces();
if (values.watch) {
    watchSources();
    process.on('disconnect', () => process.exit());
} else {
    process.exitCode = isGood ? 0 : 1;
    process.disconnect?.();
}
