import { availableParallelism } from 'node:os';
import { Worker } from 'node:worker_threads';
import { build } from 'esbuild';
import type { Finish } from './bake/finish';
import type { Solid } from './bake/solid';
import type { Packed } from './bake/weld';

type Answer = { done: (packed: Packed) => void; fail: (error: Error) => void };

/** Runs `finish` in several threads, which start with the first task. */
export class Workers {
    private readonly waiting = new Map<number, Answer>();
    private readonly workers: Worker[] = [];
    private starting?: Promise<void>;
    private count = 0;

    async finish(solid: Solid, how: Finish): Promise<Packed> {
        this.starting ??= this.start();
        await this.starting;
        const id = this.count++;
        return new Promise((done, fail) => {
            this.waiting.set(id, { done, fail });
            this.workers[id % this.workers.length].postMessage({ id, solid, how });
        });
    }

    stop(): void {
        for (const worker of this.workers) void worker.terminate();
    }

    private async start(): Promise<void> {
        const { outputFiles } = await build({
            entryPoints: ['tools/models/bake/worker.ts'],
            bundle: true,
            write: false,
            platform: 'node',
            format: 'cjs',
            target: 'node20',
        });
        for (let i = 0; i < Math.max(2, availableParallelism() - 2); i++) {
            const worker = new Worker(outputFiles[0].text, { eval: true });
            worker.on('message', ({ id, packed }: { id: number; packed: Packed }) => {
                this.waiting.get(id)?.done(packed);
                this.waiting.delete(id);
            });
            worker.on('error', (error) => {
                for (const { fail } of this.waiting.values()) fail(error as Error);
                this.waiting.clear();
            });
            this.workers.push(worker);
        }
    }
}
