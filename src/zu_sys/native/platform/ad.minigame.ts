import { done, nothing } from '../silent';

/** The game shows this host's videos itself. */
export const Ad = {
    initAd: done,
    load: done,
    show: done,
    destroy: done,
    onClose: nothing,
    offClose: nothing,
};
