import { registerAppLifeListener } from '../native/base/app';

let isHidden = false;

/** Whether the game is in the background. */
export const isAway = () => isHidden;

/** Called at the start of the game: players also leave while it is loading. */
export const followAway = () => {
    isHidden = !!globalThis.document?.hidden;
    registerAppLifeListener((event) => {
        isHidden = event === 'onPause';
    });
};
