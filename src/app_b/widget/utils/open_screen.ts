import { getRoot } from 'zu_gui/main';
import type { Forelet } from 'zu_gui/widget/forelet';
import { ZUSYS } from 'zu_sys/index';

const isForelet = (value: unknown): value is Forelet =>
    typeof value === 'object' && value !== null && 'getWidget' in value;

/** The first open widget of a screen, by the screen's name; nothing while the screen is closed. */
export function findScreen<W extends object>(name: string): W | undefined {
    const exports = ZUSYS.Module.getModuleExport(name.replaceAll('-', '/')) ?? {};
    return Object.values(exports).find(isForelet)?.getWidget(name) as W | undefined;
}

/** What lies over the school for good. */
const STAYS = ['app_c-main-client-main', 'app_c-newbie-client-guide-guide'];

/** Leaves every pop-up as "back" does. */
export function closePopUps() {
    for (const { widget } of [...(getRoot()?.backList ?? [])].reverse())
        if (!STAYS.includes(widget.name)) widget.cancel?.();
}
