/** For services that this host doesn't have: nothing happens. */
export const nothing = (..._args: unknown[]): void => {};

/** The same for operations that answer: the answer never comes, so callers start them and go on. */
export const never = (..._args: unknown[]): Promise<never> => new Promise(() => {});

/** For operations that count as done at once. */
export const done = async (..._args: unknown[]): Promise<void> => {};

/** One action under many names. */
export const all = <Name extends string, Action>(action: Action, ...names: Name[]) =>
    Object.fromEntries(names.map((name) => [name, action])) as Record<Name, Action>;
