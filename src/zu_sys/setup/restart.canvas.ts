import { leave } from './shutdown';

/** Ends this run. Hosts without a page can't restart the game, so the player opens it again. */
export const restart = (_otherwise: () => unknown) => leave();

/**
 * Action of the button "try again". Hosts without a page can't restart the game, so only the failed step is repeated.
 */
export const restartOrRetry = (repeat: () => unknown) => void repeat();
