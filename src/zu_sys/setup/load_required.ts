import { abortStalledRequests } from '../net/http';
import { notifyOnline, retry } from '../net/retry';
import { showNotice } from '../render/notice';
import { setForegroundTimeout } from './background';
import { restartOrRetry } from './restart';

/** Whoever waits for longer, and sees nothing move, wants to know why. */
const NOTICE_DELAY_MS = 10000;

/**
 * For what the game can't start without: asks until it has come, and tells the player why it takes so long.
 *
 * @param load one try, which calls `onProgress` whenever it gets on
 */
export const loadRequired = async <T>(load: (onProgress: () => void) => Promise<T>): Promise<T> => {
    let close: (() => void) | undefined;
    let stopTimer = () => {};
    let isWaiting = true;
    const showReconnecting = () => {
        close ??= showNotice('连不上学校', '正在重新连接。请检查网络，或者再试一次。', '再试一次', () => {
            moves();
            abortStalledRequests();
            restartOrRetry(notifyOnline);
        });
    };
    const end = () => {
        stopTimer();
        close?.();
        close = undefined;
    };
    const moves = () => {
        end();
        // A try that was given up may still get on when another one has brought the thing.
        if (isWaiting) stopTimer = setForegroundTimeout(showReconnecting, NOTICE_DELAY_MS);
    };
    const failed = (reason: unknown) => {
        console.warn('zu_sys, the start asks again for what has not come, reason = ', reason);
        showReconnecting();
    };
    const attempt = () => load(moves);
    moves();
    try {
        return await retry(attempt, () => true, failed);
    } finally {
        isWaiting = false;
        end();
    }
};
