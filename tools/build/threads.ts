import { mkdir, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { Worker } from 'node:worker_threads';
import { type JobData, ownMark } from './maker';

interface Message {
    warning?: string;
    done?: true;
    error?: unknown;
}

/** A thread takes a new script in place of its last one, and keeps the libraries that it has loaded. */
const host = `
    const { createRequire } = require('node:module');
    const { parentPort, workerData } = require('node:worker_threads');
    // Only there a priority is a thread's own.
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

/** Does the jobs of one maker, one after the other. */
export class Thread {
    private worker?: Worker;
    /** The one that the worker has read. */
    private script?: string;

    /** @param isLowPriority whether all other work on the machine goes first */
    constructor(private readonly isLowPriority = false) {}

    /** Gives the warnings. `script` exports `run(data)`; it is put into `folder` for a moment. */
    async work(script: string, data: JobData, folder: string): Promise<string[]> {
        const file = script === this.script ? undefined : join(folder, `${data.name}.${ownMark}.${files++}.cjs`);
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
        const worker = new Worker(host, {
            eval: true,
            workerData: { isLowPriority: this.isLowPriority },
            execArgv: ['--enable-source-maps'],
        });
        // Whoever waits for an answer hears of errors; the next job gets a new worker.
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
                worker.off('message', listen).off('error', end).off('exit', leave).unref();
                if (error) fail(error);
                else done(warnings);
            };
            const leave = (code: number) => end(new Error(`${task.data.name} ended with code ${code}`));
            const listen = ({ warning, done: isDone, error }: Message) => {
                if (warning) warnings.push(warning);
                if (isDone) end(error);
            };
            worker.on('message', listen).on('error', end).on('exit', leave).ref();
            worker.postMessage(task);
        });
    }
}
