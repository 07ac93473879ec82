import { showNotice } from 'zu_sys/render/notice';

/** Starts the game, or tells the player why it doesn't run. `start` says whether the device can run it at all. */
export const tryToStart = async (start: () => Promise<boolean>, retry: () => void = () => tryToStart(start)) => {
    try {
        if (!(await start())) showNotice('无法运行游戏', '缺少WebAssembly 的 支持，游戏无法运行');
    } catch (error) {
        console.error('the game cannot start', error);
        showNotice('连不上学校', '请检查网络，再试一次', '再试一次', retry);
    }
};
