import { register } from 'app_a/util/notice';
import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import { removeRoomGuide } from 'app_b/utils/school_scene_show_tool';
import { close } from 'zu_gui/main';
import { Forelet } from 'zu_gui/widget/forelet';

export const WIDGET_NAME = 'app_c-red_dot-home_arrowTips-home_arrowTips';
export const homeArrowTipsForelet = new Forelet();

/** A finger over the school, shown if `showTips` is at least 100. */
export class HomeArrowTips extends WidgetWithDefaults<{ showTips?: number }> {}

register('showTips', (what) => {
    const arrow = what === 'clickedStu' && homeArrowTipsForelet.getWidget(WIDGET_NAME);
    if (!arrow) return;
    removeRoomGuide();
    close(arrow);
});
