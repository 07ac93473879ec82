import { getRoot } from 'zu_gui/main';
import { ZUSYS } from 'zu_sys/index';

interface SafeArea {
    left: number;
    right: number;
    top: number;
    bottom: number;
    width: number;
    height: number;
}

/** The part of the screen that no notch covers, in the units of the design. */
export const AdaptationManage = {
    screenInfo: { width: 0, height: 0, top: 0, left: 0 },

    setInfo() {
        const { safeArea } = ZUSYS.Env.get<{ safeArea: SafeArea }>('system_info') as { safeArea: SafeArea };
        const { width, height } = getRoot().vdocument;
        AdaptationManage.screenInfo = {
            width: width - (safeArea.width + safeArea.left - safeArea.right),
            height: height - (safeArea.height + safeArea.top - safeArea.bottom),
            top: safeArea.top,
            left: safeArea.left,
        };
    },
};
