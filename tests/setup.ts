import { serveGame } from './game';

/** Builds the game and serves it while the tests run. `openGame` uses it by default. */
export default async () => {
    const { stop } = await serveGame();
    return stop;
};
