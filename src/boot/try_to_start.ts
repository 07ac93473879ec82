import { hasWebAssembly } from 'zu_sys/native/util/system';
import { showNotice } from 'zu_sys/render/notice';
import { restartOrRetry } from 'zu_sys/setup/restart';

const NO_WASM = '缺少WebAssembly 的 支持，游戏无法运行';
const NO_WEBGL = '这个浏览器画不出立体画面。请更新它，或者打开硬件加速。';

/** Starts the game, or shows the player why it doesn't run. `start` returns false if the device can't run it. */
export const tryToStart = async (start: () => Promise<boolean>): Promise<void> => {
    try {
        if (!(await start())) showNotice('无法运行游戏', hasWebAssembly() ? NO_WEBGL : NO_WASM);
    } catch (error) {
        console.error('the game cannot start', error);
        showNotice('连不上学校', '请检查网络，再试一次', '再试一次', () => restartOrRetry(() => tryToStart(start)));
    }
};
