import { done, nothing } from '../silent';

/** Does nothing: on this host, the game shows video ads itself. */
export const Ad = {
    initAd: done,
    load: done,
    show: done,
    destroy: done,
    onClose: nothing,
    offClose: nothing,
};
