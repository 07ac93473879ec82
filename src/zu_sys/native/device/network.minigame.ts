import { ask } from 'zu_sys/wx/ask.minigame';
import { Listeners } from '../listeners';

export { NetWrokType } from '../util/enum';

const listeners = new Listeners<[isConnected: boolean, type: string]>(() =>
    wx.onNetworkStatusChange(({ isConnected, networkType }) => listeners.tell(isConnected, networkType)),
);

export const getType = async () =>
    (await ask<{ networkType: string }>((answer) => wx.getNetworkType(answer))).networkType;
export const { add: onStatusChange, remove: offStatusChange } = listeners;
