import type { Forelet } from 'zu_gui/widget/forelet';
import { ZUSYS } from 'zu_sys/index';

const isForelet = (value: unknown): value is Forelet =>
    typeof value === 'object' && value !== null && 'getWidget' in value;

/** The first open widget of a screen, by the screen's name; nothing while the screen is closed. */
export function findScreen<W extends object>(name: string): W | undefined {
    const exports = ZUSYS.Module.getModuleExport(name.replaceAll('-', '/')) ?? {};
    return Object.values(exports).find(isForelet)?.getWidget(name) as W | undefined;
}
