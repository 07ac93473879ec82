type CloseListener = (isWatched: boolean) => void;

const listeners = new Map<string, CloseListener[]>();
const WATCH_TIME_MS = 300;

/**
 * Replaces video ads, which browsers don't have. Each `show` counts as a watched video after a moment, so that players
 * can get the reward.
 */
export const Ad = {
    async load(_type: string) {},

    async show(type: string) {
        setTimeout(() => {
            for (const listener of listeners.get(type) ?? []) listener(true);
        }, WATCH_TIME_MS);
    },

    async destroy(_type: string) {},

    onClose(type: string, listener: CloseListener) {
        listeners.set(type, [...(listeners.get(type) ?? []), listener]);
    },

    offClose(type: string) {
        listeners.set(type, []);
    },
};
