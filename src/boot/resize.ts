import { ZUSYS } from 'zu_sys/index';

const settleTime = 150;
let timer: ReturnType<typeof setTimeout> | undefined;

const fit = async () => {
    // The keyboard of a phone makes the window smaller only for as long as somebody types.
    if (document.activeElement?.matches('input, textarea')) return;
    if ((await ZUSYS.resetSize(true)) === undefined) return;
    ZUSYS.Module.getModuleExport('zu_gui/main')?.resetSize?.(ZUSYS.Env.get('adaptiveResult'), false);
};

/** Keeps the game fitted to the window. */
export const followWindow = () => {
    window.addEventListener('resize', () => {
        clearTimeout(timer);
        timer = setTimeout(fit, settleTime);
    });
};
