import { getRoot } from 'zu_gui/main';
import type { Forelet } from 'zu_gui/widget/forelet';
import { ZUSYS } from 'zu_sys/index';

const isForelet = (value: unknown): value is Forelet =>
    typeof value === 'object' && value !== null && 'getWidget' in value;

/** Returns an open widget of a screen, or undefined while the screen is closed. */
export function findScreen<W extends object>(name: string): W | undefined {
    const exports = ZUSYS.Module.getModuleExport(name.replaceAll('-', '/')) ?? {};
    return Object.values(exports).find(isForelet)?.getWidget(name) as W | undefined;
}

/** Screens that `closePopUps` leaves open: the main screen and the finger of the guides. */
const PERMANENT_SCREENS = ['app_c-main-client-main', 'app_c-newbie-client-guide-guide'];

/** Cancels all open pop-ups except `PERMANENT_SCREENS`, the newest first. */
export function closePopUps() {
    for (const { widget } of [...(getRoot()?.backList ?? [])].reverse())
        if (!PERMANENT_SCREENS.includes(widget.name)) widget.cancel?.();
}
