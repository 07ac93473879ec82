import { sensor } from 'zu_sys/wx/sensor.minigame';

export const { register, unregister } = sensor<{ x: number; y: number; z: number }>(
    (listener) => wx.onAccelerometerChange(listener),
    (options) => wx.startAccelerometer(options),
);
