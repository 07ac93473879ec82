import { notifyMsg } from 'app_a/util/notice';
import { destory, popNew } from 'app_a/util/open';
import { LoginMainEndCmdC } from 'app_b/ecs/component/school_fun_c';
import { GraduationShowC } from 'app_b/ecs/component/school_show_c';
import { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { isUnderWay } from 'app_b/utils/guide_tool';
import { findScreen } from 'app_b/widget/utils/open_screen';
import type { Widget } from 'zu_gui/widget/widget';
import { listenModify, type World } from 'zu_utils/util/ecs';

const REPORT = 'app_c-middle_eaxm-client-school_report';

/**
 * Opens the report of an exam. Closes an older report first, which pays its prize. A report whose prize wasn't taken
 * opens again after a restart.
 */
export class GraduationShowSys {
    declare private world: World;

    setup(world: World) {
        this.world = world;
    }

    @listenModify(GraduationShowC)
    @listenModify(LoginMainEndCmdC)
    showGraduationBtn() {
        const { state } = this.world.single(GraduationShowC);
        if (!state) notifyMsg('takeExamPrize');
        // Keeps the report that the guide has just reopened.
        const isGuided = isUnderWay(this.world.single(NewBieStepStorC).middleEaxmStep);
        const open = isGuided ? undefined : findScreen<Widget>(REPORT);
        if (open) destory(open);
        if (state) popNew(REPORT);
    }
}
