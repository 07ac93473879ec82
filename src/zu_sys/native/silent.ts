/** Replaces functions of services that this host lacks. */
export const nothing = (..._args: unknown[]): void => {};

/**
 * Replaces asynchronous functions of services that this host lacks. The promise never settles, so callers must not wait
 * for it.
 */
export const never = (..._args: unknown[]): Promise<never> => new Promise(() => {});

/** Replaces asynchronous functions. Succeeds at once without doing anything. */
export const done = async (..._args: unknown[]): Promise<void> => {};

/** Returns an object with the same function under several names. */
export const all = <Name extends string, Action>(action: Action, ...names: Name[]) =>
    Object.fromEntries(names.map((name) => [name, action])) as Record<Name, Action>;
