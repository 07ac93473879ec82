/** Whether there was no room left. Databases fail with an event, which has the error. */
export const isFull = (reason: unknown): boolean => {
    const { target, name } = reason as { target?: IDBRequest | IDBTransaction; name?: string };
    return (target?.error?.name ?? name) === 'QuotaExceededError';
};
