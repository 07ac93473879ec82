import { ask } from 'zu_sys/wx/ask.minigame';
import { nothing } from '../silent';

export const get = (type?: string, altitude?: unknown) =>
    ask((answer) => wx.getLocation({ type, altitude, ...answer }));
export const register = nothing;
export const unregister = nothing;
