import { Native } from 'zu_sys/native_impl/core/index.app';
import { listenersTo, methodWithReply } from 'zu_sys/native_impl/util/facade.app';

type Listener = (place: unknown) => void;

const { Location } = Native;
let listeners: ReturnType<typeof listenersTo> | undefined;

export const get = methodWithReply(Location, 'get');

/** Adds a listener. Only the first call's options have an effect. */
export const register = (listener: Listener, isExact: boolean, time: number, distance: number) => {
    listeners ??= listenersTo(Location, 'register', [isExact, time, distance]);
    listeners.add(listener);
};

export const unregister = (listener: Listener) => listeners?.remove(listener);
