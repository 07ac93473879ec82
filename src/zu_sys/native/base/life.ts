import type { Listeners } from '../listeners';

let hasPictures = true;

/** What the game hears of an event of its life: without its pictures it doesn't come back. */
export const lifeEvent = (event: string): [event: string] => [hasPictures ? event : 'onPause'];

/** Phones take the pictures of a page that waits in the background. From then on it rests until it begins anew. */
export const followPictures = (life: Listeners<[event: string]>) => {
    const rest = () => {
        hasPictures = false;
        life.tell('onPause');
    };
    // On the way down: what happens to a canvas doesn't rise from it.
    globalThis.document?.addEventListener('webglcontextlost', rest, true);
};
