import type { Listeners } from '../listeners';

let hasContext = true;

/** Returns the event for the game's listeners: always "onPause" once the WebGL context is lost. */
export const lifeEvent = (event: string): [event: string] => [hasContext ? event : 'onPause'];

/** Pauses the game until the next reload if it loses its WebGL context, as can happen in the background on phones. */
export const watchContextLoss = (life: Listeners<[event: string]>) => {
    const pause = () => {
        hasContext = false;
        life.notify('onPause');
    };
    // Listens in the capture phase, because this event doesn't bubble.
    globalThis.document?.addEventListener('webglcontextlost', pause, true);
};
