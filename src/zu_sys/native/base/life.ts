import type { Listeners } from '../listeners';

let hasContext = true;

/** Returns the event for the game's listeners: always "onPause" once the WebGL context is lost. */
export const lifeEvent = (event: string): [event: string] => [hasContext ? event : 'onPause'];

/** Pauses the game when its WebGL context is lost, as on phones in the background, until the page is reloaded. */
export const watchContextLoss = (life: Listeners<[event: string]>) => {
    const pause = () => {
        hasContext = false;
        life.notify('onPause');
    };
    // Listens in the capture phase, because this event doesn't bubble.
    globalThis.document?.addEventListener('webglcontextlost', pause, true);
};
