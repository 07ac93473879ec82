import { callHost } from 'zu_sys/wx/call_host.minigame';
import { nothing } from '../silent';

export const get = (type?: string, altitude?: unknown) =>
    callHost((answer) => wx.getLocation({ type, altitude, ...answer }));
export const register = nothing;
export const unregister = nothing;
