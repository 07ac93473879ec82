import { registerAppLifeListener, unregisterAppLifeListener } from '../native/base/app';

let isHidden = false;

export const isInBackground = () => isHidden;

/**
 * Starts to track whether the game is in the background. Called early in the start, because players also leave while
 * the game loads.
 */
export const trackBackground = () => {
    isHidden = !!globalThis.document?.hidden;
    registerAppLifeListener((event) => {
        isHidden = event === 'onPause';
    });
};

/**
 * Calls `act` when the game has been in the foreground for `time` milliseconds without a break. In the background,
 * hosts close connections and stop timers, which are all overdue when the player returns. Returns a function that
 * cancels the timeout.
 */
export const setForegroundTimeout = (act: () => void, time: number) => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const cancel = () => {
        clearTimeout(timer);
        unregisterAppLifeListener(restart);
    };
    const restart = (event = 'onResume') => {
        if (event !== 'onResume') return;
        clearTimeout(timer);
        timer = setTimeout(() => {
            if (isHidden) return;
            cancel();
            act();
        }, time);
    };
    registerAppLifeListener(restart);
    restart();
    return cancel;
};
