import type { Answer } from '../host/minigame';

/** The host's answer as a promise: `callHost<HostStats>((answer) => files.stat({ path, ...answer }))`. */
export const callHost = <T = unknown>(call: (answer: Answer<T>) => void) =>
    new Promise<T>((success, fail) => call({ success, fail }));
