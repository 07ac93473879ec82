/*
 * Shows rewarded ads through the app and tells the game's listeners, kept by ad type, whether the
 * video was watched.
 */
import { Native } from 'zu_sys/native_impl/core/index.app';
import { methodWithReply, oneWayMethod } from 'zu_sys/native_impl/util/facade.app';

type CloseListener = (isWatched: boolean) => void;

const listeners = new Map<string, CloseListener[]>();

/** Whether the video wasn't watched. Apps report that in different ways, such as a text or an object. */
const isUnwatched = (result: unknown) =>
    !result || /^(false|no|0)$/i.test(String(result)) || (result as { isEnded?: unknown }).isEnded === false;

const watch = (type: string) =>
    Native.Ad.onClose(type, (result) => {
        // Looked up at each close, so listeners added or removed after the registration count.
        const list = listeners.get(type) ?? [];
        console.log('AD - OnClose');
        for (const listener of list) listener(!isUnwatched(result));
        console.log('Listen Length ', list.length);
    });

/** Rewarded video ads. */
export const Ad = {
    load: methodWithReply(Native.Ad, 'load'),
    show: methodWithReply(Native.Ad, 'show'),
    destroy: oneWayMethod(Native.Ad, 'destroy'),

    onClose(type: string, listener: CloseListener) {
        // The key marks a type as registered, so this check must come before the `set` below.
        if (!listeners.has(type)) Native.Ad.whenOpen(() => watch(type));
        listeners.set(type, [...(listeners.get(type) ?? []), listener]);
    },

    offClose(type: string) {
        // Empties the list but keeps the key; deleting it would make the next `onClose` register
        // again and notify listeners twice.
        if (listeners.has(type)) listeners.set(type, []);
    },
};
