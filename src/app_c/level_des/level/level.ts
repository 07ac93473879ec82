import { save_con } from 'app_a/cmd/data_con';
import { closedAt, popNew } from 'app_a/util/open';
import { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { isUnderWay } from 'app_b/utils/guide_tool';
import { readLevel } from 'app_c/level_des/levels';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';
import { now } from 'zu_utils/lang/time';

const DOUBLE_TAP_MS = 300;

export const levelBtnForelet = new Forelet();

/** Shows the badge and nickname of the school's level. */
export class LevelBtn extends Widget<ReturnType<typeof readLevel>> {
    override create() {
        super.create();
        this.props = readLevel();
    }

    refresh() {
        this.props = readLevel();
        this.paint();
    }

    click() {
        const { isNewbie, libraryStep } = save_con.world.single(NewBieStepStorC);
        if (isNewbie || isUnderWay(libraryStep)) return;
        // On short phones the badge lies below the X of some pages, and catches the second tap of a double tap.
        if (now() - closedAt < DOUBLE_TAP_MS) return;
        popNew('app_c-statistics-statistics', { pageIdx: 2 });
    }
}
