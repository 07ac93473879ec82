import type { HostTouchEvent } from '../host/minigame';
import { EventType } from '../native/base/screen_event';
import { firePointer } from './pointer.canvas';

const { PointerDown, PointerMove, PointerUp, PointerCancel } = EventType;

/** The finger that came first; until it is gone the others are further ones. */
let primary: number | undefined;

/** A listener for touches of the host, which reach the game as pointer events of this type. */
export const touchEventHandlerFactory =
    (type: EventType) =>
    ({ changedTouches }: HostTouchEvent) => {
        Array.from(changedTouches).forEach((touch, i) => {
            const finger = touch.identifier ?? 0;
            if (type === PointerDown && i === 0) primary ??= finger;
            const isPrimary = finger === primary;
            firePointer(type, touch, isPrimary);
            if (isPrimary && (type === PointerUp || type === PointerCancel)) primary = undefined;
        });
    };

const types = { start: PointerDown, move: PointerMove, end: PointerUp, cancel: PointerCancel };

type Listener = (event: HostTouchEvent) => void;

/** Connects the host's four kinds of touch events; `listen` knows how this host takes listeners. */
export const followTouches = (listen: (kind: keyof typeof types, listener: Listener) => void) => {
    for (const kind of Object.keys(types) as (keyof typeof types)[])
        listen(kind, touchEventHandlerFactory(types[kind]));
};

/** For hosts that offer `onTouchStart` and its like. */
export const followTouchesOf = (host: Record<'onTouchStart', (listener: Listener) => void>) =>
    followTouches((kind, listener) => {
        const name = `onTouch${kind[0].toUpperCase()}${kind.slice(1)}` as 'onTouchStart';
        host[name](listener);
    });
