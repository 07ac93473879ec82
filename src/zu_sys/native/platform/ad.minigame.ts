import { done, nothing } from '../silent';

/** Does nothing: on mini-game hosts, the game shows the host's video ads directly. */
export const Ad = {
    initAd: done,
    load: done,
    show: done,
    destroy: done,
    onClose: nothing,
    offClose: nothing,
};
