import { followTouches, followTouchesOf } from './touch.canvas';

export { touchEventHandlerFactory } from './touch.canvas';

export const noop = () => {};

/** Passes touches to the game, on hosts with `onTouchStart` and similar functions. */
export const followHostTouches = () => followTouchesOf(wx);

/** Passes touches to the game, on hosts whose document dispatches touch events. */
export const followDocumentTouches = () =>
    followTouches((kind, listener) => document.addEventListener(`touch${kind}`, listener as unknown as EventListener));
