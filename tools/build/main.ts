import { checkOwner, logProgress, readOptions } from '../command';
import { makers } from './makers';
import { currentFolders, forgetOldPieces, learnSources, type Made, startMakers } from './run';
import { assemble } from './site';
import { watchBelow } from './watch';

const values = readOptions({
    site: { type: 'string', default: 'dist' },
    watch: { type: 'boolean', default: false },
});
checkOwner(values.site);

/** What whoever started the builder hears each time the game has been brought out. */
export interface BuildNews {
    changed: string[];
}

const DEBOUNCE_MS = 40;
/** Whoever has started the game wants to see it first. */
const learningDelay = 8000;

const problemsOf = ({ name, error, warnings }: Made) => [
    ...(error ? [`✗ ${name}: ${error}`] : []),
    ...warnings.map((warning) => `! ${warning}`),
];

const loggedProblems = new Map<string, string[]>();

/** Prints what is wrong, but not the same again after every edit. */
const logProblems = (made: Made) => {
    const trouble = problemsOf(made);
    for (const line of trouble) if (!loggedProblems.get(made.name)?.includes(line)) console.error(line);
    loggedProblems.set(made.name, trouble);
};

let publishing: Promise<unknown> = Promise.resolve();

/** Brings out the game with what has been made since `start`. */
const publish = (news: Made[], start: number) => {
    const bringOut = async () => {
        news.forEach(logProblems);
        const { changed, gone, count } = await assemble(currentFolders(), values.site);
        const worked = news.filter(({ time }) => time).map(({ name, time }) => `${name} ${(time / 1000).toFixed(1)} s`);
        if (worked.length) {
            const time = ((Date.now() - start) / 1000).toFixed(1);
            console.log(`Built in ${time} s (${worked.join(', ')}): ${changed.length} of ${count} files are new.`);
        }
        process.send?.({ changed: [...changed, ...gone] } satisfies BuildNews);
    };
    const work = publishing.then(bringOut);
    publishing = work.catch(() => {});
    return work;
};

/** Brings out the whole game. */
const build = async () => {
    const start = Date.now();
    const results = await logProgress(startMakers(makers, values.watch));
    await publish(results, start);
    return results.every(({ error }) => !error);
};

/** After an edit the game is shown as soon as the quick makers are done; what the slow ones make follows. */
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
    // The next start may be building already: nobody else may bring out the game then.
    process.on('disconnect', () => process.exit());
    if (process.connected === false) process.exit();
}

const isGood = await build();
await forgetOldPieces();
if (values.watch) {
    for (const folder of ['src', 'content', 'tools']) watchBelow(folder, schedule);
    setTimeout(() => learnSources(makers), learningDelay);
} else {
    process.exitCode = isGood ? 0 : 1;
    process.disconnect?.();
}
