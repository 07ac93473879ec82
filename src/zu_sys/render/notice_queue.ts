interface Notice {
    title: string;
    text: string;
    label?: string;
    action?: () => void;
    hide?: () => void;
}

/**
 * Shows a notice. Returns a function that closes it, on hosts where the game can do so. `end` must be called when the
 * notice has closed; `isPressed` says whether the player has pressed its button.
 */
type Show = (notice: Notice, end: (isPressed?: boolean) => void) => (() => void) | undefined;

/**
 * Returns a function that shows notices one after another. Each call returns a function that cancels its notice: takes
 * it out of the queue, or closes it if the host can. The button of a cancelled notice only closes it.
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
