import { showOneByOne } from './notice_queue';

/**
 * Tells the player something where the game itself can't, in the host's own window: a title, a line, and what to do
 * about it. The host lets nobody but the player close it.
 */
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
