const runId = `${Date.now().toString(36)}X${Math.floor(Math.random() * 4294967295).toString(36)}`;
const counts = new Map<string, number>();

const isPowerOfTwo = (count: number) => (count & (count - 1)) === 0;

const stackOf = (error: unknown) => (error as Error | undefined)?.stack;

/** Tells the server of an error; one that comes again and again ever more rarely. */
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
    new Image().src = `errlog?s=${runId}&e=${encodeURIComponent(message)}&c=${count}&r=${Math.random()}`;
};

/** From now on every error that nobody catches is told. */
export const installReport = () => {
    if (typeof window === 'undefined' || !window.addEventListener) return;
    window.addEventListener('unhandledrejection', ({ reason }) => report(reason));
    window.onerror = (event, source, line, column, error) => {
        report(event, source, line, column, error);
    };
};
