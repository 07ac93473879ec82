import { Listeners } from '../listeners';

const listeners = new Listeners<[value: string]>(() =>
    wx.onDeviceOrientationChange(({ value }) => listeners.tell(value)),
);

export const { add: register, remove: unregister } = listeners;
