/*
 * Shares nothing: each function returns a promise that never settles.
 */
import { all, never } from '../silent';

export const Share = all(never, 'qq_text', 'wx_text', 'weibo_text', 'qq_image', 'wx_image', 'weibo_image');
