import { KnowledgeShowC } from 'app_b/ecs/component/school_show_c';
import { labelOver } from 'app_b/utils/school_scene_show_tool';
import { listenModify, type World } from 'zu_utils/util/ecs';

const SUBJECTS: Record<string, string> = { Chinese: '语文:', Math: '数学:' };

/** Shows who has learned something. */
export class KnowledgeShowSys {
    declare private world: World;

    setup(world: World) {
        this.world = world;
    }

    @listenModify(KnowledgeShowC)
    showKnowledge() {
        const { info } = this.world.fetchData(KnowledgeShowC).data;
        if (!info?.state || !info.id) return;
        const subject = SUBJECTS[info.type];
        labelOver(info.id, 'dynamicText', subject ? subject + info.diff : '', 'shuben_hei', 4);
    }
}
