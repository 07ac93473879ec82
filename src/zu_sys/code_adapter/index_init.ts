import { dispatchEvent } from '../native/base/event';
import { EventType } from '../native/base/screen_event';
import { gameFrame } from '../render/frame';

const modifiers = ['ctrlKey', 'altKey', 'shiftKey', 'metaKey'] as const;
const pointerFields = [
    ...['pointerId', 'pointerType', 'isPrimary', 'button', 'buttons', 'width', 'height', 'pressure'],
    ...['movementX', 'movementY', 'deltaX', 'deltaY', 'deltaMode', 'target', 'timeStamp'],
] as const;

/** Copies a DOM event for the game, with positions relative to the frame that the game fills. */
const toGameEvent = (event: PointerEvent | WheelEvent, type: string) => {
    const { left, top } = gameFrame().getBoundingClientRect();
    const x = event.clientX - left;
    const y = event.clientY - top;
    const copy: Record<string, unknown> = { type, x, y, clientX: x, clientY: y, pageX: x, pageY: y };
    for (const field of [...modifiers, ...pointerFields]) copy[field] = (event as unknown as typeof copy)[field];
    copy.currentTarget = event.target;
    copy.srcElement = event.target;
    copy.preventDefault = () => event.preventDefault();
    copy.stopPropagation = () => event.stopPropagation();
    return copy;
};

const gameTypes: Record<string, EventType> = {
    pointerdown: EventType.PointerDown,
    pointermove: EventType.PointerMove,
    pointerup: EventType.PointerUp,
    pointercancel: EventType.PointerCancel,
    wheel: EventType.Wheel,
};

/**
 * Whether an event is only for an element that the page shows over the game. Never true for the end of a press: a press
 * that began in the game must also end there.
 */
const isForPage = ({ target, type }: Event) =>
    (type === 'pointerdown' || type === 'wheel') &&
    target instanceof Element &&
    !!target.closest('input, textarea, .notice');

const forward = (event: Event) => {
    if (isForPage(event)) return;
    const type = gameTypes[event.type];
    dispatchEvent(type, toGameEvent(event as PointerEvent, type));
};

const listen = () => {
    for (const type of Object.keys(gameTypes)) window.addEventListener(type, forward, { passive: false });
    window.addEventListener('hashchange', (event) => dispatchEvent('hashchange', event));
};

if (typeof window !== 'undefined') listen();
