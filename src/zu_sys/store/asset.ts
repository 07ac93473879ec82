import type { DependEntry } from '../util/depend';

/** Files that were installed with an app. A browser has none. */
export const Asset = {
    async get(): Promise<DependEntry[]> {
        return [];
    },

    async read(_path: string): Promise<Uint8Array | null> {
        return null;
    },
};
