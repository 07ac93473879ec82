interface Notice {
    title: string;
    text: string;
    label?: string;
    action?: () => void;
    hide?: () => void;
}

/**
 * Puts a notice on the screen and gives what takes it away again, on hosts that let the game do so. `end` tells that it
 * is gone, and whether the player has pressed its button.
 */
type Show = (notice: Notice, end: (isPressed?: boolean) => void) => (() => void) | undefined;

/**
 * Shows one notice at a time: each waits until the one before it is gone. The function that a notice gives ends it: it
 * isn't shown any more, and its button does nothing.
 */
export const showOneByOne = (show: Show) => {
    const notices: Notice[] = [];
    const showFirst = () => {
        const [notice] = notices;
        if (!notice) return;
        notice.hide = show(notice, (isPressed) => {
            if (notices[0] !== notice) return;
            notices.shift();
            showFirst();
            if (isPressed) notice.action?.();
        });
    };
    return (title: string, text: string, label?: string, action?: () => void): (() => void) => {
        const notice: Notice = { title, text, label, action };
        if (notices.push(notice) === 1) showFirst();
        return () => {
            notice.action = undefined;
            const at = notices.indexOf(notice);
            if (at > 0) notices.splice(at, 1);
            else if (at === 0) notice.hide?.();
        };
    };
};
