/*
 * Shows nothing: each function returns a promise that never settles, whatever its arguments.
 */
import { never } from '../silent';

export { Icon } from '../util/enum';

export const showToast = never;
export const hideToast = never;
export const showLoading = never;
export const hideLoading = never;
export const showModel = never;
export const showActionSheet = never;
