const counts = new Map<unknown, number>();

/** Returns how many times this name or object has been counted in the current minute, including this time. */
export const countInMinute = (name: unknown): number => {
    if (!counts.size) setTimeout(() => counts.clear(), 60000).unref();
    const count = (counts.get(name) ?? 0) + 1;
    counts.set(name, count);
    return count;
};

/** Logs each kind of error at most once per minute, since clients can cause some on purpose. */
export const logError = (kind: string, error: unknown): void => {
    if (countInMinute(kind) === 1) console.error(`${kind}:`, error);
};
