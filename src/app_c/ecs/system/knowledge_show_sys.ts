import { NpcFreeDataC } from 'app_b/ecs/component/npc_fun_c';
import { KnowledgeShowC } from 'app_b/ecs/component/school_show_c';
import { labelOver } from 'app_b/utils/school_scene_show_tool';
import { now } from 'zu_utils/lang/time';
import { Entity, listenModify, type World } from 'zu_utils/util/ecs';

const SUBJECTS: Record<string, string> = { Chinese: '语文:', Math: '数学:' };

/** Time between two labels in a classroom: its students sit so close that the labels would cover one another. */
const LABEL_INTERVAL_MS = 1500;

/** Shows labels over students who have learned something. */
export class KnowledgeShowSys {
    declare private world: World;
    /** Time from which the next label may appear, by classroom. */
    private readonly free = new Map<unknown, number>();

    setup(world: World) {
        this.world = world;
    }

    @listenModify(KnowledgeShowC)
    showKnowledge() {
        const { info } = this.world.single(KnowledgeShowC);
        if (!info?.state || !info.id) return;
        const { id, type, diff } = info;
        const subject = SUBJECTS[type];
        const text = subject ? subject + diff : '';
        this.inTurn(id, () => labelOver(id, 'dynamicText', text, 'shuben_hei', 4));
    }

    private inTurn(id: number, show: () => void) {
        const room = this.world.fetchData(Entity, NpcFreeDataC).get(id)?.getFreeData('classRoom');
        const wait = Math.max(0, (this.free.get(room) ?? 0) - now());
        this.free.set(room, now() + wait + LABEL_INTERVAL_MS);
        if (wait > 0) setTimeout(show, wait);
        else show();
    }
}
