import { showOneByOne } from './notice_queue';

/** Shows a notice in a window of the host, with a title, a text and a button. Only the player can close it. */
export const showNotice = showOneByOne(({ title, text, label }, end) => {
    wx.showModal({
        title,
        content: text,
        showCancel: false,
        ...(label && { confirmText: label }),
        success: () => end(true),
        fail: () => end(),
    });
    return undefined;
});
