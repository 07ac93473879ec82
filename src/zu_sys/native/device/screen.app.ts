import { Native } from 'zu_sys/native_impl/core/index.app';
import { methodWithReply, oneWayMethod } from 'zu_sys/native_impl/util/facade.app';

const { Screen } = Native;

export const setBrightness = oneWayMethod(Screen, 'setBrightness');
export const setKeepOn = oneWayMethod(Screen, 'setKeepOn');
export const getBrightness = methodWithReply(Screen, 'getBrightness', (value) => ({ value }));

export const onUserCaptureScreen = async (listener: (...values: unknown[]) => void) => {
    await Screen.init();
    Screen.registerCaptureScreen(listener);
};
