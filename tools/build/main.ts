import { watch } from 'node:fs';
import { parseArgs } from 'node:util';
import { makers } from './makers';
import { type Made, runMakers } from './run';
import { assemble } from './site';

const { values } = parseArgs({
    options: { site: { type: 'string', default: 'dist' }, watch: { type: 'boolean', default: false } },
});

/** What whoever started the builder hears after each run. */
export interface BuildNews {
    changed: string[];
    failed: boolean;
}

const settleTime = 40;

const told = new Set<string>();

/** Prints what is wrong, but not the same again after every edit. */
const tellTrouble = (results: Made[]) => {
    const lines = results.flatMap(({ name, error, warnings }) => [
        ...(error ? [`✗ ${name}: ${error}`] : []),
        ...warnings.map((warning) => `! ${warning}`),
    ]);
    for (const line of lines) if (!told.has(line)) console.error(line);
    told.clear();
    for (const line of lines) told.add(line);
};

const build = async (): Promise<BuildNews> => {
    const start = Date.now();
    const results = await runMakers(makers);
    tellTrouble(results);
    const folders = results.flatMap(({ folder }) => folder ?? []);
    const { changed, gone, count } = await assemble(folders, values.site);
    const worked = results.filter(({ time }) => time).map(({ name, time }) => `${name} ${(time / 1000).toFixed(1)} s`);
    if (worked.length) {
        const time = ((Date.now() - start) / 1000).toFixed(1);
        console.log(`Built in ${time} s (${worked.join(', ')}): ${changed.length} of ${count} files are new.`);
    }
    return { changed: [...changed, ...gone], failed: results.some(({ error }) => error) };
};

const tell = (news: BuildNews) => process.send?.(news);

const watchSources = () => {
    let timer: NodeJS.Timeout | undefined;
    let running: Promise<unknown> = Promise.resolve();
    const rebuild = () => {
        clearTimeout(timer);
        timer = setTimeout(() => {
            running = running.then(build).then(tell, (error) => console.error(error));
        }, settleTime);
    };
    for (const folder of ['src', 'content', 'tools']) watch(folder, { recursive: true }, rebuild);
};

const news = await build();
tell(news);
if (values.watch) {
    watchSources();
    process.on('disconnect', () => process.exit());
} else {
    process.exitCode = news.failed ? 1 : 0;
    process.disconnect?.();
}
