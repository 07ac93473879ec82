import { callHost } from 'zu_sys/wx/call_host.minigame';
import { Listeners } from '../listeners';

export const NetWrokType = { Wifi: 0, N2g: 1, N3g: 2, N4g: 3, N5g: 4, Unknown: 5, None: 6 } as const;

const listeners = new Listeners<[isConnected: boolean, type: string]>(() =>
    wx.onNetworkStatusChange(({ isConnected, networkType }) => listeners.notify(isConnected, networkType)),
);

export const getType = async () =>
    (await callHost<{ networkType: string }>((answer) => wx.getNetworkType(answer))).networkType;
export const { add: onStatusChange, remove: offStatusChange } = listeners;
