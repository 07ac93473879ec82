import type { Answer } from '../host/minigame';

/** Calls the host and returns its answer as a promise: `callHost((answer) => fs.unlink({ filePath, ...answer }))`. */
export const callHost = <T = unknown>(call: (answer: Answer<T>) => void) =>
    new Promise<T>((success, fail) => call({ success, fail }));
