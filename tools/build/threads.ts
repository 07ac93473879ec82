import { mkdir, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { Worker } from 'node:worker_threads';
import { draftSuffix, type JobData } from './maker';

interface Message {
    warning?: string;
    done?: true;
    error?: unknown;
}

/** Code of the worker. It can load a new script without loading the libraries again. */
const workerCode = `
    const { createRequire } = require('node:module');
    const { parentPort, workerData } = require('node:worker_threads');
    // On other systems the priority would apply to the whole process.
    if (workerData.isLowPriority && process.platform === 'linux') require('node:os').setPriority(19);
    let script;
    parentPort.on('message', async ({ file, data }) => {
        try {
            if (file) {
                script = createRequire(file)(file);
                delete require.cache[require.resolve(file)];
            }
            await script.run(data);
            parentPort.postMessage({ done: true });
        } catch (error) {
            parentPort.postMessage({ done: true, error });
        }
    });`;

let files = 0;

/** Thread for the jobs of one maker. Only one job may run at a time. */
export class Thread {
    private worker?: Worker;
    /** Script that the worker has loaded. */
    private script?: string;

    /** @param isLowPriority whether the thread runs with the lowest priority; only has an effect on Linux */
    constructor(private readonly isLowPriority = false) {}

    /**
     * Runs `script`, which exports `run(data)`, and returns the warnings. Loads a new script from a temporary file in
     * `folder`.
     */
    async work(script: string, data: JobData, folder: string): Promise<string[]> {
        const file = script === this.script ? undefined : join(folder, `${data.name}.${draftSuffix}.${files++}.cjs`);
        if (file) {
            await mkdir(folder, { recursive: true });
            await writeFile(file, script);
            this.script = undefined;
        }
        try {
            const warnings = await this.post({ file, data });
            this.script = script;
            return warnings;
        } finally {
            if (file) await rm(file, { force: true });
        }
    }

    async stop() {
        await this.worker?.terminate();
    }

    private start() {
        const worker = new Worker(workerCode, {
            eval: true,
            workerData: { isLowPriority: this.isLowPriority },
            execArgv: ['--enable-source-maps'],
        });
        // `post` handles errors during a job. Without this listener, an error between two jobs would end the process.
        worker.on('error', () => {});
        worker.once('exit', () => {
            this.worker = undefined;
            this.script = undefined;
        });
        return worker;
    }

    private post(task: { file?: string; data: JobData }) {
        this.worker ??= this.start();
        const { worker } = this;
        const warnings: string[] = [];
        return new Promise<string[]>((done, fail) => {
            const end = (error?: unknown) => {
                worker.off('message', onMessage).off('error', end).off('exit', onExit).unref();
                if (error) fail(error);
                else done(warnings);
            };
            const onExit = (code: number) => end(new Error(`${task.data.name} ended with code ${code}`));
            const onMessage = ({ warning, done: isDone, error }: Message) => {
                if (warning) warnings.push(warning);
                if (isDone) end(error);
            };
            worker.on('message', onMessage).on('error', end).on('exit', onExit).ref();
            worker.postMessage(task);
        });
    }
}
