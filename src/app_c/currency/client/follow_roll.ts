import { getRollSys } from 'app_b/utils/school_scene_show_tool';
import type { RollType, SchoolRollingSys } from 'app_c/ecs/system/school_rolling_sys';
import type { Forelet } from 'zu_gui/widget/forelet';
import type { Widget } from 'zu_gui/widget/widget';

/**
 * Lets the open displays of a kind follow the count-up. They are handed over once more at the end of one, in case that
 * the school began to count only after this one was opened.
 */
export function followRoll(display: Widget, type: RollType, { widgets }: Forelet) {
    const follow = () => (getRollSys() as SchoolRollingSys | undefined)?.addWiatUpdateView(type, widgets);
    follow();
    display.atEnd(follow);
}
