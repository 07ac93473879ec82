import { leave } from './shutdown';

/** Closes the game, or asks the player to do so: there is no page to reload. */
export const restart = (_otherwise: () => unknown) => leave();

/** Action of the button "try again". Repeats only the failed step, since there is no page to reload. */
export const restartOrRetry = (repeat: () => unknown) => void repeat();
