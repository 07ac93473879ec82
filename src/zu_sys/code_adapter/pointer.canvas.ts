import { dispatchEvent } from '../native/base/event';
import { EventType } from '../native/base/screen_event';

/**
 * Fields that are copied from a touch or mouse event, with their defaults. `makePointerEvent` replaces some of them and
 * adds others.
 */
const defaults = {
    bubbles: false,
    cancelable: false,
    view: null,
    detail: null,
    screenX: 0,
    screenY: 0,
    clientX: 0,
    clientY: 0,
    ctrlKey: false,
    altKey: false,
    shiftKey: false,
    metaKey: false,
    button: 0,
    relatedTarget: null,
    pointerId: 0,
    width: 0,
    height: 0,
    pressure: 0,
    tiltX: 0,
    tiltY: 0,
    pointerType: '',
    hwTimestamp: 0,
    isPrimary: false,
    pageX: 0,
    pageY: 0,
    timeStamp: 0,
};

type Source = Record<string, unknown>;

const pressing = ['touchstart', 'touchmove', EventType.PointerDown, EventType.PointerMove];

const nothing = () => {};

/** Creates a pointer event like that of a browser from a touch or mouse event of the host. */
const makePointerEvent = (type: string, source: object, isPrimary: boolean) => {
    const fields = source as Source;
    const event: Source = { ...defaults };
    for (const name of Object.keys(defaults)) if (fields[name]) event[name] = fields[name];
    const buttons = pressing.includes(type) ? 1 : 0;
    const { canvas } = globalThis as { canvas?: unknown };
    return Object.assign(event, {
        type,
        bubbles: true,
        cancelable: true,
        button: 0,
        pointerId: Number(fields.identifier ?? 0) + 2,
        width: 2 * Number(fields.radiusX ?? 0.5),
        height: 2 * Number(fields.radiusY ?? 0.5),
        pressure: fields.force ?? 0.5,
        pointerType: 'touch',
        isPrimary,
        timeStamp: Date.now(),
        target: canvas,
        currentTarget: canvas,
        buttons,
        which: buttons,
        preventDefault: nothing,
        stopPropagation: nothing,
    });
};

type Cover = (type: string, event: PointerEvent) => void;

/** Receives the presses that begin while a notice covers the game. */
let cover: Cover | undefined;
/** Ids of pointers whose press began while the game was covered. Events of all others go to the game. */
const coverPointers = new Set<number>();

/** Passes new presses to `onPress` instead of the game, until this function is called without an argument. */
export const coverGame = (onPress?: Cover) => {
    cover = onPress;
};

export const isGameCovered = () => !!cover;

/** Passes a pointer event to the game, or to the notice that covers it. */
export const firePointer = (type: string, source: object, isPrimary: boolean) => {
    const event = makePointerEvent(type, source, isPrimary) as unknown as PointerEvent;
    const { pointerId } = event;
    // The mouse may still be in `coverPointers`, if its button was released outside the window.
    if (type === EventType.PointerDown) coverPointers[cover ? 'add' : 'delete'](pointerId);
    if (!coverPointers.has(pointerId)) return dispatchEvent(type, event);
    if (type === EventType.PointerUp || type === EventType.PointerCancel) coverPointers.delete(pointerId);
    cover?.(type, event);
};
