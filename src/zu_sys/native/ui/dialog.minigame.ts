import { ask } from 'zu_sys/wx/ask.minigame';
import { never } from '../silent';
import { Icon } from '../util/enum';

export { Icon } from '../util/enum';

export const showToast = (title: string, icon = Icon.Success, image?: string, duration = 1500, mask = false) =>
    ask((answer) => wx.showToast({ title, icon, image, duration, mask, ...answer }));
export const hideToast = () => ask((answer) => wx.hideToast(answer));
export const showLoading = (title: string, mask = false) => ask((answer) => wx.showLoading({ title, mask, ...answer }));
export const hideLoading = () => ask((answer) => wx.hideLoading(answer));
export const showModel = never;
export const showActionSheet = never;
