import type { SchoolUISys, waitWidgetName } from 'app_b/scene/system/school_ui_sys';
import { getUiManageSys } from 'app_b/utils/school_scene_show_tool';
import type { Forelet } from 'zu_gui/widget/forelet';
import type { Widget } from 'zu_gui/widget/widget';

/** Registers the open widgets of a screen for updates from the school. A slot has one list, the last one registered. */
export function followSchool(screen: Widget, slot: waitWidgetName, { widgets }: Forelet) {
    const follow = () => (getUiManageSys() as SchoolUISys | undefined)?.addWiatUpdateView(slot, widgets);
    follow();
    screen.atEnd(follow);
}
