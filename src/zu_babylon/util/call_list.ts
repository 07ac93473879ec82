/**
 * Keeps lists in insertion order without duplicates; removing an absent entry does nothing.
 */
export const addOnce = <T>(list: T[], entry: T): void => {
    if (!list.includes(entry)) list.push(entry);
};

export const removeFrom = <T>(list: T[], entry: T): void => {
    const at = list.indexOf(entry);
    if (at >= 0) list.splice(at, 1);
};
