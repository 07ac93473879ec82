import { save_con } from 'app_a/cmd/data_con';
import { popNew } from 'app_a/util/open';
import { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { isUnderWay } from 'app_b/utils/guide_tool';
import { readLevel } from 'app_c/level_des/levels';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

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
        popNew('app_c-statistics-statistics', { pageIdx: 2 });
    }
}
