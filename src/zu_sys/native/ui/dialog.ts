import { never } from '../silent';

export enum Icon {
    Success = 'success',
    Loading = 'loading',
    None = 'none',
}

export const showToast = never;
export const hideToast = never;
export const showLoading = never;
export const hideLoading = never;
export const showModel = never;
export const showActionSheet = never;
