import { leave } from './shutdown';

/** Without a page the game can only be closed: the player opens it again. */
export const restart = (_otherwise: () => unknown) => leave();

/** What "try again" does: without a page nothing can begin anew, but what has failed can be done once more. */
export const restartOrRetry = (repeat: () => unknown) => void repeat();
