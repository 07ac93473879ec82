import { Native } from 'zu_sys/native_impl/core/index.app';
import { ask, tell } from 'zu_sys/native_impl/util/facade.app';

type CloseListener = (isWatched: boolean) => void;

const listeners = new Map<string, CloseListener[]>();

const watch = (type: string) =>
    Native.Ad.onClose(type, (result) => {
        const list = listeners.get(type) ?? [];
        console.log('AD - OnClose');
        // Only a clear yes pays: what else may come, a text "false" for one, must not.
        for (const listener of list) listener(result === true || result === 1);
        console.log('Listen Length ', list.length);
    });

/** Videos for a reward. */
export const Ad = {
    load: ask(Native.Ad, 'load'),
    show: ask(Native.Ad, 'show'),
    destroy: tell(Native.Ad, 'destroy'),

    onClose(type: string, listener: CloseListener) {
        if (!listeners.has(type)) Native.Ad.whenOpen(() => watch(type));
        listeners.set(type, [...(listeners.get(type) ?? []), listener]);
    },

    offClose(type: string) {
        if (listeners.has(type)) listeners.set(type, []);
    },
};
