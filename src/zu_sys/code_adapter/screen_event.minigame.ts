import { followTouches, followTouchesOf } from './touch.canvas';

export { touchEventHandlerFactory } from './touch.canvas';

export const noop = () => {};

/** For hosts that offer `onTouchStart` and its like. */
export const followHostTouches = () => followTouchesOf(wx);

/** For hosts whose document tells of touches. */
export const followDocumentTouches = () =>
    followTouches((kind, listener) => document.addEventListener(`touch${kind}`, listener as unknown as EventListener));
