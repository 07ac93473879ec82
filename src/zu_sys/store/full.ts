/** Whether a write failed for lack of space. Databases fail with an event that has the error, mini-game hosts with a text. */
export const isFull = (reason: unknown): boolean => {
    const { target, name, errMsg } = reason as { target?: IDBRequest | IDBTransaction; name?: string; errMsg?: string };
    return (target?.error?.name ?? name) === 'QuotaExceededError' || /exceed/.test(errMsg ?? '');
};
