import { Env } from '../util/env';

const runId = `${Date.now().toString(36)}X${Math.floor(Math.random() * 4294967295).toString(36)}`;
const counts = new Map<string, number>();

const isPowerOfTwo = (count: number) => (count & (count - 1)) === 0;

/** Returns the stack with the error message, which some browsers leave out. */
const stackOf = (error: unknown) => {
    const { stack, message = '' } = (error ?? {}) as Partial<Error>;
    return stack && !stack.includes(message) ? `${error}\n${stack}` : stack;
};

/** Returns the server's address on hosts without a page, and an empty text in a page, where relative URLs work. */
const serverOf = () => (globalThis.location?.origin ? '' : `${Env.get<string[]>('domains')?.[0]}/`);

/** Reports an error to the server. A repeated one is reported only the 1st, 2nd, 4th, 8th ... time. */
export const report = (error: unknown, source?: string, line?: number, column?: number, object?: unknown) => {
    const stack = stackOf(error) ?? stackOf(object);
    if (!stack) return;
    console.warn(stack);
    let message = JSON.stringify(stack);
    if (source) message += `, uri:${source}`;
    if (line) message += `, line:${line}, column:${column}`;
    const count = (counts.get(message) ?? 0) + 1;
    counts.set(message, count);
    if (!isPowerOfTwo(count)) return;
    new Image().src = `${serverOf()}errlog?s=${runId}&e=${encodeURIComponent(message)}&c=${count}&r=${Math.random()}`;
};

/** Reports uncaught errors from now on. */
export const installReport = () => {
    if (typeof window === 'undefined' || !window.addEventListener) return;
    window.addEventListener('unhandledrejection', ({ reason }) => report(reason));
    window.onerror = (event, source, line, column, error) => {
        report(event, source, line, column, error);
    };
};
