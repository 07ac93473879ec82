/*
 * Shows toasts, loading indicators and questions through the app's Dialog service. Only the
 * question brings back an answer that is converted for the caller.
 */
import { Native } from 'zu_sys/native_impl/core/index.app';
import { methodWithReply, oneWayMethod } from 'zu_sys/native_impl/util/facade.app';
import { Icon } from '../util/enum';

export { Icon } from '../util/enum';

const { Dialog } = Native;
const toast = oneWayMethod(Dialog, 'showToast');
const loading = oneWayMethod(Dialog, 'showLoading');
/**
 * Exactly one of the two flags is true. Only the boolean `true` confirms; any other answer, even 1
 * or 'true', counts as cancelled.
 */
const question = methodWithReply(Dialog, 'showModel', (answer) => ({
    confirm: answer === true,
    cancel: answer !== true,
}));

/**
 * The defaults fill all five parameters that `Native` lists for `showToast`, in the same order.
 */
export const showToast = (title: string, icon = Icon.Success, image = '', duration = 0, mask = false) =>
    toast(title, icon, image, duration, mask);
export const hideToast = oneWayMethod(Dialog, 'hideToast');
export const showLoading = (title: string, mask = false) => loading(title, mask);
export const hideLoading = oneWayMethod(Dialog, 'hideLoading');

export const showModel = (
    title: string,
    content: string,
    showCancel = true,
    cancelText = '取消',
    cancelColor = '#000000',
    confirmText = '确定',
    confirmColor = '#576B95',
) => question(title, content, showCancel, cancelText, cancelColor, confirmText, confirmColor);

export const showActionSheet = (_items: string[], _color = '#000000') => Promise.reject('NULL showActionSheet');
