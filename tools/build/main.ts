import { checkOwner, logProgress, readOptions } from '../command';
import { makers } from './makers';
import { currentFolders, type Made, removeOldPieces, startMakers, warmUp } from './run';
import { assemble } from './site';
import { watchBelow } from './watch';

const values = readOptions({
    site: { type: 'string', default: 'dist' },
    watch: { type: 'boolean', default: false },
});
checkOwner(values.site);

/** Message to the parent process after each update of the site: paths of changed and removed files. */
export interface BuildMessage {
    changed: string[];
}

const DEBOUNCE_MS = 40;
/** Delay before the makers warm up, so that the browser can load the game first. */
const WARM_UP_DELAY_MS = 8000;

const problemsOf = ({ name, error, warnings }: Made) => [
    ...(error ? [`✗ ${name}: ${error}`] : []),
    ...warnings.map((warning) => `! ${warning}`),
];

const loggedProblems = new Map<string, string[]>();

/** Prints the errors and warnings of a maker, except those that its last run had too. */
const logProblems = (made: Made) => {
    const problems = problemsOf(made);
    for (const line of problems) if (!loggedProblems.get(made.name)?.includes(line)) console.error(line);
    loggedProblems.set(made.name, problems);
};

let publishing: Promise<unknown> = Promise.resolve();

/** Updates the site with the latest files of all makers, logs `results` and notifies the parent process. */
const publish = (results: Made[], start: number) => {
    const update = async () => {
        results.forEach(logProblems);
        const { changed, gone, count } = await assemble(currentFolders(), values.site);
        const worked = results
            .filter(({ time }) => time)
            .map(({ name, time, error }) => `${name} ${error ? 'failed' : `${(time / 1000).toFixed(1)} s`}`);
        if (worked.length) {
            const time = ((Date.now() - start) / 1000).toFixed(1);
            console.log(`Built in ${time} s (${worked.join(', ')}): ${changed.length} of ${count} files are new.`);
        }
        process.send?.({ changed: [...changed, ...gone] } satisfies BuildMessage);
    };
    const work = publishing.then(update);
    publishing = work.catch(() => {});
    return work;
};

/** Builds the whole game. Returns whether every maker succeeded. */
const build = async () => {
    const start = Date.now();
    const results = await logProgress(startMakers(makers, values.watch));
    await publish(results, start);
    return results.every(({ error }) => !error);
};

/**
 * Builds after an edit. Updates the site with the files of the quick makers and with sketches (rough files) of the slow
 * ones, and again when the slow makers are done.
 */
const rebuild = async () => {
    const start = Date.now();
    const runs = startMakers(makers, true);
    const finish = async (isUrgent: boolean) => {
        const chosen = runs.filter((run) => run.isUrgent === isUrgent);
        const results = await Promise.all(chosen.map(({ made }) => made));
        await publish(results, start);
        return results.filter(({ time }) => time).map(({ name }) => name);
    };
    await finish(true);
    const followUp = async () => {
        const renewed = await finish(false);
        if (makers.some(({ after }) => after?.some((name) => renewed.includes(name)))) schedule();
    };
    followUp().catch((error) => console.error(error));
};

let timer: NodeJS.Timeout | undefined;
let running: Promise<unknown> = Promise.resolve();

const schedule = () => {
    clearTimeout(timer);
    timer = setTimeout(() => {
        running = running.then(rebuild).catch((error) => console.error(error));
    }, DEBOUNCE_MS);
};

if (process.send) {
    // Exits with the server: the next server may already run a builder, and two builders must not write the site at the
    // same time.
    process.on('disconnect', () => process.exit());
    if (process.connected === false) process.exit();
}

const isGood = await build();
await removeOldPieces();
if (values.watch) {
    for (const folder of ['src', 'content', 'tools']) watchBelow(folder, schedule);
    setTimeout(() => warmUp(makers), WARM_UP_DELAY_MS);
} else {
    process.exitCode = isGood ? 0 : 1;
    process.disconnect?.();
}
