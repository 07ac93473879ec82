import { Listeners } from '../listeners';

const listeners = new Listeners<[level?: number]>(() => wx.onMemoryWarning((event) => listeners.notify(event?.level)));

export const { add: register } = listeners;
