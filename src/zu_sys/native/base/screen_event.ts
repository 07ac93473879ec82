import { addListener, removeListener } from './event';

export enum EventType {
    PointerDown = 'pointerdown',
    PointerUp = 'pointerup',
    PointerMove = 'pointermove',
    PointerCancel = 'pointercancel',
    Wheel = 'wheel',
}

type Listener = (event: never) => void;

const on = (type: EventType) => (listener: Listener) => addListener(type, listener);
const off = (type: EventType) => (listener: Listener) => removeListener(type, listener);

export const onPointerDown = on(EventType.PointerDown);
export const offPointerDown = off(EventType.PointerDown);
export const onPointerUp = on(EventType.PointerUp);
export const offPointerUp = off(EventType.PointerUp);
export const onPointerMove = on(EventType.PointerMove);
export const offPointerMove = off(EventType.PointerMove);
export const onPointerCancel = on(EventType.PointerCancel);
export const offPointerCancele = off(EventType.PointerCancel);
export const onWheel = on(EventType.Wheel);
export const offWheel = off(EventType.Wheel);
