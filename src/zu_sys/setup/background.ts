import { registerAppLifeListener } from '../native/base/app';

let isHidden = false;

/** Whether the game is in the background. */
export const isInBackground = () => isHidden;

/** Called before anything is loaded: players also leave while the game starts. */
export const trackBackground = () => {
    isHidden = !!globalThis.document?.hidden;
    registerAppLifeListener((event) => {
        isHidden = event === 'onPause';
    });
};
