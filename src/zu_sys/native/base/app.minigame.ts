import { Listeners } from '../listeners';
import { nothing } from '../silent';

const listeners = new Listeners<[event: string]>(() => {
    wx.onHide(() => listeners.notify('onPause'));
    wx.onShow(() => listeners.notify('onResume'));
});

export const exitApp = nothing;
export const triggerGC = () => wx.triggerGC();
export const getPackageName = async () => '';
export const getFlavorName = async () => '';
export const getVersionName = async () => '';
export const getVersionCode = async () => 0;
export const { add: registerAppLifeListener, remove: unregisterAppLifeListener } = listeners;
