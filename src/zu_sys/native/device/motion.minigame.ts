import { sensor } from 'zu_sys/wx/sensor.minigame';

export const { register, unregister } = sensor<{ alpha: number; beta: number; gamma: number }>(
    (listener) => wx.onDeviceMotionChange(listener),
    (options) => wx.startDeviceMotionListening(options),
);
