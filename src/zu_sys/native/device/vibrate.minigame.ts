/*
 * Vibrates through the host's `wx` calls, each given the `answer` that `callHost` supplies.
 */
import { callHost } from 'zu_sys/wx/call_host.minigame';

export const vibrateShort = () => callHost((answer) => wx.vibrateShort(answer));
export const vibrateLong = () => callHost((answer) => wx.vibrateLong(answer));
