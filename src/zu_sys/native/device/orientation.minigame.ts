import { Listeners } from '../listeners';

const listeners = new Listeners<[value: string]>(() =>
    wx.onDeviceOrientationChange(({ value }) => listeners.notify(value)),
);

export const { add: register, remove: unregister } = listeners;
