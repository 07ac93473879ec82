import type { SchoolUISys, waitWidgetName } from 'app_b/scene/system/school_ui_sys';
import { getUiManageSys } from 'app_b/utils/school_scene_show_tool';
import type { Forelet } from 'zu_gui/widget/forelet';
import type { Widget } from 'zu_gui/widget/widget';

/** Lets the open widgets of a screen hear of the school. The last screen to come has the slot. */
export function followSchool(screen: Widget, slot: waitWidgetName, { widgets }: Forelet) {
    const follow = () => (getUiManageSys() as SchoolUISys | undefined)?.addWiatUpdateView(slot, widgets);
    follow();
    screen.atEnd(follow);
}
