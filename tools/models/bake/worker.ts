/*
 * Runs `finish` on solids sent to this worker thread and answers with the task's `id`, by which
 * the sender can match results.
 */
import { parentPort } from 'node:worker_threads';
import { type Finish, finish } from './finish';
import type { Solid } from './solid';

export interface Task {
    id: number;
    solid: Solid;
    how: Finish;
}

parentPort?.on('message', ({ id, solid, how }: Task) => {
    parentPort?.postMessage({ id, packed: finish(solid, how) });
});
