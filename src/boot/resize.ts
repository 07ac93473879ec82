import { ZUSYS } from 'zu_sys/index';
import { screenSize } from 'zu_sys/render/frame';

const settleTime = 150;
let timer: ReturnType<typeof setTimeout> | undefined;

/** Pages in the background may have no size before somebody looks at them. */
const isSeen = () => Object.values(screenSize()).every(Boolean);

/** Settles as soon as the game has a window to be fitted to. */
export const whenSeen = () =>
    new Promise<void>((resolve) => {
        const look = () => {
            if (!isSeen()) return;
            window.removeEventListener('resize', look);
            resolve();
        };
        window.addEventListener('resize', look);
        look();
    });

const fit = async () => {
    if (!isSeen()) return;
    // The keyboard of a phone makes the window smaller only for as long as somebody types.
    if (document.activeElement?.matches('input, textarea')) return;
    if ((await ZUSYS.resetSize(true)) === undefined) return;
    ZUSYS.Module.getModuleExport('zu_gui/main')?.resetSize?.(ZUSYS.Env.get('adaptiveResult'), false);
};

/** Keeps the game fitted to the window, also if it has changed since the start read its size. */
export const followWindow = () => {
    const settle = () => {
        clearTimeout(timer);
        timer = setTimeout(fit, settleTime);
    };
    window.addEventListener('resize', settle);
    settle();
};
