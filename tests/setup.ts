import { serveGame } from './game';

/** The built game, served for as long as the tests run; `openGame` finds it by itself. */
export default async () => {
    const { stop } = await serveGame();
    return stop;
};
