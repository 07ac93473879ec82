import { TERM } from 'app_b/constant/school_con';
import { NpcMoodShowC, NpcTotalMoodC } from 'app_b/ecs/component/npc_cmd_c';
import { GlobalSchoolState } from 'app_b/ecs/component/school_fun_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { labelOver } from 'app_b/utils/school_scene_show_tool';
import { findScreen } from 'app_b/widget/utils/open_screen';
import { listenModify, type World } from 'zu_utils/util/ecs';

const CONTENT = 100;

/** Shows the mood of the school, and the mood changes of single characters. */
export class SchoolMoodShowSys {
    declare private world: World;

    setup(world: World) {
        this.world = world;
    }

    @listenModify(NpcTotalMoodC)
    updataPressure() {
        findScreen<{ updataPage(): void }>('app_c-school_state-mood-mood')?.updataPage();
    }

    /** On day 4 of a term, sets the school's mood to the maximum at each state change except to `leave_school`. */
    @listenModify(GlobalSchoolState)
    showNpcMoodChange() {
        const { day } = this.world.single(TimelineC).schoolTimeInfo;
        const isOver = this.world.single(GlobalSchoolState).get() === 'leave_school';
        if (day === TERM && !isOver) this.world.single(NpcTotalMoodC).info = CONTENT;
    }

    @listenModify(NpcMoodShowC)
    showSingleNpcMoodChange() {
        const change = this.world.single(NpcMoodShowC).getShowInfo();
        if (change?.value) labelOver(change.id, 'dynamicText', String(change.value), undefined, 3);
    }
}
