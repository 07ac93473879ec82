import { followTouches, followTouchesOf } from './touch.canvas';

export { touchEventHandlerFactory } from './touch.canvas';

export const noop = () => {};

/** For hosts with `onTouchStart` and similar functions. */
export const followHostTouches = () => followTouchesOf(wx);

/** For hosts whose document dispatches touch events. */
export const followDocumentTouches = () =>
    followTouches((kind, listener) => document.addEventListener(`touch${kind}`, listener as unknown as EventListener));
