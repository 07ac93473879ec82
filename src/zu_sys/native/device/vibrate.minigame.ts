import { ask } from 'zu_sys/wx/ask.minigame';

export const vibrateShort = () => ask((answer) => wx.vibrateShort(answer));
export const vibrateLong = () => ask((answer) => wx.vibrateLong(answer));
