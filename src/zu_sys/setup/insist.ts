import { giveUpHanging } from '../net/http';
import { keepAsking, lineIsBack } from '../net/line';
import { showNotice } from '../render/notice';
import { tryAgain } from './again';

/** Whoever waits for longer, and sees nothing move, wants to know why. */
const PATIENCE = 10000;

/**
 * For what the game can't start without: asks until it has come, and tells the player why it takes so long.
 *
 * @param ask one try, which calls `moves` whenever it gets on
 */
export const insist = async <T>(ask: (moves: () => void) => Promise<T>): Promise<T> => {
    let close: (() => void) | undefined;
    let timer: ReturnType<typeof setTimeout> | undefined;
    let isWaiting = true;
    const tell = () => {
        close ??= showNotice('连不上学校', '正在重新连接。请检查网络，或者再试一次。', '再试一次', () => {
            moves();
            giveUpHanging();
            tryAgain(lineIsBack);
        });
    };
    const end = () => {
        clearTimeout(timer);
        close?.();
        close = undefined;
    };
    const moves = () => {
        end();
        // A try that was given up may still get on when another one has brought the thing.
        if (isWaiting) timer = setTimeout(tell, PATIENCE);
    };
    const failed = (reason: unknown) => {
        console.warn('zu_sys, the start asks again for what has not come, reason = ', reason);
        tell();
    };
    const attempt = () => ask(moves);
    moves();
    try {
        return await keepAsking(attempt, () => true, failed);
    } finally {
        isWaiting = false;
        end();
    }
};
