import { getRoot } from 'zu_gui/main';
import { ZUSYS } from 'zu_sys/index';
import type { SystemInfo } from 'zu_sys/native/base/system_info';

/** Area of the screen that no notch covers, in layout units. */
export const AdaptationManage = {
    screenInfo: { width: 0, height: 0, top: 0, left: 0 },

    setInfo() {
        const { safeArea, screenWidth, screenHeight } = ZUSYS.Env.get<SystemInfo>('system_info');
        const { vdocument } = getRoot();
        const across = (length: number) => Math.round((length / screenWidth) * vdocument.width);
        const down = (length: number) => Math.round((length / screenHeight) * vdocument.height);
        AdaptationManage.screenInfo = {
            width: across(safeArea.right - safeArea.left),
            height: down(safeArea.bottom - safeArea.top),
            top: down(safeArea.top),
            left: across(safeArea.left),
        };
    },
};
