import { showNotice } from 'zu_sys/render/notice';
import { tryAgain } from 'zu_sys/setup/again';

/** Starts the game, or tells the player why it doesn't run. `start` says whether the device can run it at all. */
export const tryToStart = async (start: () => Promise<boolean>): Promise<void> => {
    try {
        if (!(await start())) showNotice('无法运行游戏', '缺少WebAssembly 的 支持，游戏无法运行');
    } catch (error) {
        console.error('the game cannot start', error);
        showNotice('连不上学校', '请检查网络，再试一次', '再试一次', () => tryAgain(() => tryToStart(start)));
    }
};
