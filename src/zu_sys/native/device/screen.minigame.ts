import { ask } from 'zu_sys/wx/ask.minigame';
import { nothing } from '../silent';
import { AppName } from '../util/system';

/** One maker's hosts count brightness in percent. */
const scale = () => (globalThis._$platform_app_name === AppName.VVMinigame ? 100 : 1);

export const setBrightness = (value: number) =>
    ask((answer) => wx.setScreenBrightness({ value: value * scale(), ...answer }));
export const getBrightness = async () => {
    const brightness = await ask<{ value: number }>((answer) => wx.getScreenBrightness(answer));
    return { ...brightness, value: brightness.value / scale() };
};
export const setKeepOn = (keepScreenOn: boolean) => ask((answer) => wx.setKeepScreenOn({ keepScreenOn, ...answer }));
export const onUserCaptureScreen = nothing;
