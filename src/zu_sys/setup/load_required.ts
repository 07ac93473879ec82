import { abortStalledRequests } from '../net/http';
import { notifyOnline, retry } from '../net/retry';
import { showNotice } from '../render/notice';
import { setForegroundTimeout } from './background';
import { restartOrRetry } from './restart';

/** Time without progress after which a notice asks the player to check the network. */
const NOTICE_DELAY_MS = 10000;

/**
 * Loads something that the game needs to start. Retries until it succeeds, and shows the player why it takes so long.
 *
 * @param load one attempt, which can call `onProgress` whenever it advances
 */
export const loadRequired = async <T>(load: (onProgress: () => void) => Promise<T>): Promise<T> => {
    let close: (() => void) | undefined;
    let stopTimer = () => {};
    let isWaiting = true;
    const showReconnecting = () => {
        close ??= showNotice('连不上学校', '正在重新连接。请检查网络，或者再试一次。', '再试一次', () => {
            onProgress();
            abortStalledRequests();
            restartOrRetry(notifyOnline);
        });
    };
    const end = () => {
        stopTimer();
        close?.();
        close = undefined;
    };
    const onProgress = () => {
        end();
        // An attempt that has failed may still report progress after another one has succeeded.
        if (isWaiting) stopTimer = setForegroundTimeout(showReconnecting, NOTICE_DELAY_MS);
    };
    const onFirstError = (reason: unknown) => {
        console.warn('zu_sys, loading for the start failed, retrying, reason = ', reason);
        showReconnecting();
    };
    const attempt = () => load(onProgress);
    onProgress();
    try {
        return await retry(attempt, () => true, onFirstError);
    } finally {
        isWaiting = false;
        end();
    }
};
