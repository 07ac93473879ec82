import { CommonKey } from './env_base';

const values = new Map<string, unknown>();

/** Settings of this run: the start-up configuration, and values that other modules add later. */
export const Env = {
    KeyWords: CommonKey,

    Init(settings: object) {
        for (const [key, value] of Object.entries(settings)) values.set(key, value);
    },

    /** The caller names the type that it expects; a key that was never set gives undefined. */
    // biome-ignore lint/suspicious/noExplicitAny: settings have nothing in common but their name
    get<T = any>(key: string): T {
        return values.get(key) as T;
    },

    set(key: string, value: unknown) {
        values.set(key, value);
    },

    keys() {
        return [...values.keys()];
    },
};
