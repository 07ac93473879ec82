import { Native } from 'zu_sys/native_impl/core/index.app';
import { ask, tell } from 'zu_sys/native_impl/util/facade.app';

const { Screen } = Native;

export const setBrightness = tell(Screen, 'setBrightness');
export const setKeepOn = tell(Screen, 'setKeepOn');
export const getBrightness = ask(Screen, 'getBrightness', (value) => ({ value }));

export const onUserCaptureScreen = async (listener: (...values: unknown[]) => void) => {
    await Screen.init();
    Screen.registerCaptureScreen(listener);
};
