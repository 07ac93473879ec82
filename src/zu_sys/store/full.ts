/** Whether storage failed for lack of space. `reason` is an error, a database event or a mini-game host's answer. */
export const isFull = (reason: unknown): boolean => {
    const { target, name, errMsg } = reason as { target?: IDBRequest | IDBTransaction; name?: string; errMsg?: string };
    return (target?.error?.name ?? name) === 'QuotaExceededError' || /exceed/.test(errMsg ?? '');
};
