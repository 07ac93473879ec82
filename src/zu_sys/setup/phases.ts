import { BatchLoad, LoadPolicy } from '../load/batch_load';
import { ProgressBar } from '../load/progressbar';
import { startProgress } from '../load/start_progress';
import { Env } from '../util/env';
import '../util/loader';
import * as Log from '../util/log';
import * as Time from '../util/time';
import { loadRequired } from './load_required';

type ExecEntry = [module: string, func: string, ...args: unknown[]];

const name = 'zu_sys/setup/main';

const timed = async <T>(step: string, work: Promise<T>): Promise<T> => {
    const start = Time.now();
    const result = await work;
    if (Log.cc.info(name)) Log.log(`${step}, ms: `, Math.round(Time.now() - start));
    return result;
};

/** Loads one list of packages. Rejects if one of them can't be loaded. */
const loadPhase = async (phase: 'load' | 'next_load', onProgress: () => void) => {
    const batch = new BatchLoad(Env.get(phase));
    batch.addProcess((_path, _step, total, loaded) => {
        onProgress();
        startProgress.report(phase, loaded / total);
    });
    const outcome = new Promise<void>((resolve, reject) => {
        batch.addResult((results, error) => (results ? resolve() : reject(error)));
    });
    batch.start(LoadPolicy.No, LoadPolicy.No);
    await outcome;
    startProgress.report(phase, 1);
};

/** Returns the exports of a module. Rejects if a module that it needs isn't in the packages loaded so far. */
const requireModule = (module: string) =>
    new Promise<Record<string, unknown>>((resolve, reject) => {
        _$zu.require(module, resolve);
        const { nonDefinedSet = [] } = _$zu._requireArray.find(({ reqFunc }) => reqFunc === resolve) ?? {};
        const missing = [...nonDefinedSet].filter((name) => !_$zu._modules.get(name)?.isDef);
        if (missing.length) reject(new Error(`the packages bring no module ${missing.join(', ')}`));
    });

const executed = new Set<ExecEntry>();

/** Calls a start function, unless it has already succeeded: a retried start continues where the last one failed. */
const call = async (entry: ExecEntry) => {
    if (executed.has(entry)) return;
    const [module, func, ...args] = entry;
    const exports = await requireModule(module);
    const start = exports[func];
    if (typeof start !== 'function') throw new Error(`${module} has no function ${func}`);
    await start(...args);
    executed.add(entry);
};

/** Calls the start functions of the loaded packages, and waits for them. */
const execute = (list: ExecEntry[] = []) => Promise.all(list.map(call));

/**
 * Loads the packages that the start needs, in two phases. The first ones start while the next are still being loaded.
 * One progress bar covers both.
 */
export const runPhases = async () => {
    const bar = new ProgressBar(Env.get('load_bar'));
    bar.show(Env.get('load_text'), 1, 0);
    const stopBar = startProgress.subscribe((share) => bar.onProcess('', '', 1, share));
    const loadRequiredPhase = (phase: 'load' | 'next_load') =>
        loadRequired((onProgress) => loadPhase(phase, onProgress));
    try {
        await timed('load', loadRequiredPhase('load'));
        bar.show(Env.get('next_load_text'), 1, 0);
        await Promise.all([
            timed('exec', execute(Env.get('exec'))),
            timed('next_load', loadRequiredPhase('next_load')),
        ]);
        await timed('next_exec', execute(Env.get('next_exec')));
    } finally {
        stopBar();
        bar.clear();
    }
};
