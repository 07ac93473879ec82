import { ZUSYS } from 'zu_sys/index';
import { screenSize } from 'zu_sys/render/frame';

const RESIZE_DELAY_MS = 150;
let timer: ReturnType<typeof setTimeout> | undefined;

/** Whether the window has a size. A page in the background may have none until it is shown. */
const isVisible = () => Object.values(screenSize()).every(Boolean);

/** Resolves as soon as the window has a size. */
export const whenVisible = () =>
    new Promise<void>((resolve) => {
        const check = () => {
            if (!isVisible()) return;
            window.removeEventListener('resize', check);
            resolve();
        };
        window.addEventListener('resize', check);
        check();
    });

const fit = async () => {
    if (!isVisible()) return;
    // A phone's keyboard makes the window smaller only while the player types.
    if (document.activeElement?.matches('input, textarea')) return;
    if ((await ZUSYS.resetSize(true)) === undefined) return;
    ZUSYS.Module.getModuleExport('zu_gui/main')?.resetSize?.(ZUSYS.Env.get('adaptiveResult'), false);
};

/** Keeps the game fitted to the window. Also applies a change that happened while the game was starting. */
export const followWindow = () => {
    const fitLater = () => {
        clearTimeout(timer);
        timer = setTimeout(fit, RESIZE_DELAY_MS);
    };
    window.addEventListener('resize', fitLater);
    fitLater();
};
