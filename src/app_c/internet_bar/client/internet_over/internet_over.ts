import { save_con } from 'app_a/cmd/data_con';
import { NpcAttrC } from 'app_b/ecs/component/npc_fun_c';
import { InterNetBarStateC, InternetPrizeCmdC } from 'app_b/ecs/component/school_cmd_c';
import { InterNetBarC } from 'app_b/ecs/component/school_fun_c';
import { PageManage } from 'app_b/widget/utils/page_manage';
import type { InternetBarPage } from 'app_c/internet_bar/client/internet_bar';
import { PreferbEntytyIndex } from 'zu_common/scene/component/scene_c';
import { Widget } from 'zu_gui/widget/widget';
import { Entity } from 'zu_utils/util/ecs';

const TABLE = 'app_c-internet_bar-client-internet_bar';
const STUDENTS = 3;
/** Experience that the teacher gains for each student who was caught. */
const EXPERIENCE = 10;

interface Props {
    /** Number of students who were caught. */
    stuNum: number;
    /** The teacher's experience before the game plus the gain, without the deduction for a new level. */
    npcExp: number;
}

/** Shows the result of a game in the internet café. */
export class InternetOver extends Widget<Props> {
    override create() {
        super.create();
        const { world } = save_con;
        const { stuNum, teaId } = world.single(InterNetBarC);
        const caught = STUDENTS - stuNum;
        const exp = caught * EXPERIENCE;
        const before = world.fetchData(Entity, NpcAttrC).get(teaId)?.getAttr<number>('exp') ?? 0;
        this.props = { stuNum: caught, npcExp: before + exp };
        if (caught === 0) return;
        const teacher = world.single(PreferbEntytyIndex).getUnameByEntry(teaId) ?? '';
        world.single(InternetPrizeCmdC).info = { teacher, exp, students: 0 };
    }

    /** Closes the page if there is nothing to show. Pages can't be closed any earlier. */
    override attach() {
        if (this.props.stuNum === 0) this.close();
    }

    /** Ends the game, which brings the new students to the school, and closes the game's screens. */
    close() {
        save_con.world.single(InterNetBarStateC).game_state = 'end';
        (PageManage.getPage(TABLE) as InternetBarPage | null)?.closePage();
        this.ok?.();
    }
}
