let isOpen = false;

/**
 * Tells the player something where the game itself can't, in the host's own window: a title, a line, and what to do
 * about it. The first notice stays until its button is pressed.
 */
export const showNotice = (title: string, content: string, label?: string, action?: () => void): (() => void) => {
    if (isOpen) return () => {};
    isOpen = true;
    wx.showModal({
        title,
        content,
        showCancel: false,
        ...(label && { confirmText: label }),
        success: () => action?.(),
        complete: () => {
            isOpen = false;
        },
    });
    // The host lets nobody but the player close it.
    return () => {};
};
