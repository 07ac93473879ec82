import { leave } from './shutdown';

/** Closes the game, since hosts without a page can't restart it. The player opens it again. */
export const restart = (_otherwise: () => unknown) => leave();

/**
 * Action of the button "try again". Hosts without a page can't restart the game, so only the failed step is repeated.
 */
export const restartOrRetry = (repeat: () => unknown) => void repeat();
