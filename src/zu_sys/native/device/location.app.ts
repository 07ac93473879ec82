import { Native } from 'zu_sys/native_impl/core/index.app';
import { listenersTo, methodWithReply } from 'zu_sys/native_impl/util/facade.app';

type Listener = (place: unknown) => void;

const { Location } = Native;
let listeners: ReturnType<typeof listenersTo> | undefined;

export const get = methodWithReply(Location, 'get');

/** How the device looks for its place is settled by the first who asks. */
export const register = (listener: Listener, isExact: boolean, time: number, distance: number) => {
    listeners ??= listenersTo(Location, 'register', [isExact, time, distance]);
    listeners.add(listener);
};

export const unregister = (listener: Listener) => listeners?.remove(listener);
