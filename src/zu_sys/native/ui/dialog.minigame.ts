/*
 * Shows toasts and loading indicators through the host's `wx` object. `callHost` supplies
 * `answer`, which is merged into the options of each call.
 */
import { callHost } from 'zu_sys/wx/call_host.minigame';
import { never } from '../silent';
import { Icon } from '../util/enum';

export { Icon } from '../util/enum';

/**
 * `answer` is spread last, so its properties win over options of the same name.
 */
export const showToast = (title: string, icon = Icon.Success, image?: string, duration = 1500, mask = false) =>
    callHost((answer) => wx.showToast({ title, icon, image, duration, mask, ...answer }));
export const hideToast = () => callHost((answer) => wx.hideToast(answer));
export const showLoading = (title: string, mask = false) =>
    callHost((answer) => wx.showLoading({ title, mask, ...answer }));
export const hideLoading = () => callHost((answer) => wx.hideLoading(answer));
/**
 * Stays pending forever, so code after an `await` of it doesn't run.
 */
export const showModel = never;
export const showActionSheet = never;
