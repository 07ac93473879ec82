import { leave } from './leave';

/** Without a page the game can only be closed: the player opens it again. */
export const beginAnew = (_otherwise: () => unknown) => leave();

/** What "try again" does: without a page nothing can begin anew, but what has failed can be done once more. */
export const tryAgain = (repeat: () => unknown) => void repeat();
