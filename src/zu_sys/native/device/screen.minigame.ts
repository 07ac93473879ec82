import { callHost } from 'zu_sys/wx/call_host.minigame';
import { nothing } from '../silent';
import { AppName } from '../util/system';

/** Brightness scale of the host: the hosts of one phone maker use percent. */
const scale = () => (globalThis._$platform_app_name === AppName.VVMinigame ? 100 : 1);

export const setBrightness = (value: number) =>
    callHost((answer) => wx.setScreenBrightness({ value: value * scale(), ...answer }));
export const getBrightness = async () => {
    const brightness = await callHost<{ value: number }>((answer) => wx.getScreenBrightness(answer));
    return { ...brightness, value: brightness.value / scale() };
};
export const setKeepOn = (keepScreenOn: boolean) =>
    callHost((answer) => wx.setKeepScreenOn({ keepScreenOn, ...answer }));
export const onUserCaptureScreen = nothing;
