import { save_con } from 'app_a/cmd/data_con';
import { popNew } from 'app_a/util/open';
import { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { isUnderWay } from 'app_b/utils/guide_tool';
import { readLevel } from 'app_c/level_des/levels';
import type { EventResult, GuiEvent } from 'zu_gui/engine/event_base';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

/** Maximum time between the taps of a double tap. A player who has to see the badge first needs longer. */
const DOUBLE_TAP_MS = 400;
/** Maximum distance between the taps of a double tap, in layout units. */
const DOUBLE_TAP_DISTANCE = 100;

export const levelBtnForelet = new Forelet();

/** Whether a press begins the second tap of a double tap whose first one closed a page. `first` is the press before. */
const isSecondPress = ({ x, y, timeNow }: GuiEvent, first?: EventResult) =>
    first !== undefined &&
    first.path[0].isDestroy &&
    timeNow - first.time < DOUBLE_TAP_MS &&
    Math.hypot(x - first.x, y - first.y) < DOUBLE_TAP_DISTANCE;

/** Shows the badge and nickname of the school's level. */
export class LevelBtn extends Widget<ReturnType<typeof readLevel>> {
    /** Whether the last press was meant for the X of a page that lay above the badge. */
    private isStray = false;

    override create() {
        super.create();
        this.props = readLevel();
    }

    refresh() {
        this.props = readLevel();
        this.paint();
    }

    down(press: GuiEvent) {
        this.isStray = isSecondPress(press, this.vdocument.eventMgr.downResult);
    }

    click() {
        const { isNewbie, libraryStep } = save_con.world.single(NewBieStepStorC);
        if (isNewbie || isUnderWay(libraryStep) || this.isStray) return;
        popNew('app_c-statistics-statistics', { pageIdx: 2 });
    }
}
