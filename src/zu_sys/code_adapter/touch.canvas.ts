import type { HostTouchEvent } from '../host/minigame';
import { EventType } from '../native/base/screen_event';
import { firePointer } from './pointer.canvas';

const { PointerDown, PointerMove, PointerUp, PointerCancel } = EventType;

/** Identifier of the primary touch. After that touch has ended, the next one that begins becomes the primary touch. */
let primary: number | undefined;

/** Returns a listener that passes the host's touches to the game as pointer events of this type. */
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

/** Passes the host's four kinds of touch events to the game. `listen` adds a listener to the host. */
export const followTouches = (listen: (kind: keyof typeof types, listener: Listener) => void) => {
    for (const kind of Object.keys(types) as (keyof typeof types)[])
        listen(kind, touchEventHandlerFactory(types[kind]));
};

/** Passes touches to the game, on hosts with `onTouchStart` and similar functions. */
export const followTouchesOf = (host: Record<'onTouchStart', (listener: Listener) => void>) =>
    followTouches((kind, listener) => {
        const name = `onTouch${kind[0].toUpperCase()}${kind.slice(1)}` as 'onTouchStart';
        host[name](listener);
    });
