import type { Listeners } from '../listeners';

let hasContext = true;

/** What the game hears of an event of its life: without a WebGL context it stays paused. */
export const lifeEvent = (event: string): [event: string] => [hasContext ? event : 'onPause'];

/** Phones may take the WebGL context of a page in the background. From then on the game rests until the page is reloaded. */
export const watchContextLoss = (life: Listeners<[event: string]>) => {
    const rest = () => {
        hasContext = false;
        life.notify('onPause');
    };
    // In the capture phase: this event doesn't bubble.
    globalThis.document?.addEventListener('webglcontextlost', rest, true);
};
