import { save_con } from 'app_a/cmd/data_con';
import { popNew } from 'app_a/util/open';
import { DIRECTION, openWidgetAnimOff } from 'app_a/util/public.wcss';
import { NpcType } from 'app_b/constant/npc_con';
import { KnowledgeC } from 'app_b/ecs/component/school_store_c';
import { waitWidgetName } from 'app_b/scene/system/school_ui_sys';
import { PageManage } from 'app_b/widget/utils/page_manage';
import { guide, isGuided } from 'app_c/decoration/guides';
import { startDialog } from 'app_c/newbie/client/dialogues_sys/dialogues_util';
import { followSchool } from 'app_c/widget/tool/follow_school';
import { PopUp } from 'app_c/widget/tool/pop_up';
import { Forelet } from 'zu_gui/widget/forelet';
import { type Classroom, classroomsOf, showSkillBonuses } from './classroom';

const NAME = 'app_c-appoint-client-appoint_page-appoint_page';
const SLIDE_MS = 250;
const CHINESE_TEACHER = 126000;

interface Props {
    /** Knowledge that the whole school has gained this term. */
    totalKnow: number;
    classRoomList: Classroom[];
}

export const appointPageForelet = new Forelet();

/** Shows the six classrooms and their teachers. */
export class AppointPage extends PopUp<Props> {
    override create() {
        super.create();
        PageManage.addPage(NAME, appointPageForelet, this);
        PageManage.setBlockPage(NAME);
        showSkillBonuses(save_con.world);
        this.read();
        followSchool(this, waitWidgetName.appoint, appointPageForelet);
        if (guide().isNewbie) startDialog(CHINESE_TEACHER);
    }

    override firstPaint() {
        super.firstPaint();
        openWidgetAnimOff(this.panel, SLIDE_MS, undefined, DIRECTION.negativeY, 900);
    }

    /** Whether the list can't be scrolled, since a guide points to a classroom in it. */
    get isFixed() {
        return isGuided();
    }

    /** Called when `AppointState` changes. */
    refresh() {
        this.read();
        this.paint();
    }

    closePage() {
        if (!isGuided()) this.closeNewbiePage();
    }

    /** Closes the page even if a guide keeps it open. */
    closeNewbiePage() {
        this.slideAway(980);
    }

    recruitTea() {
        if (isGuided()) return;
        popNew('app_c-recruit-client-recruit_details-recruit_details', { npcType: NpcType.tea });
        this.closeNewbiePage();
    }

    private read() {
        const { total } = save_con.world.single(KnowledgeC);
        this.props = { totalKnow: Math.round(100 * total) / 100, classRoomList: classroomsOf(save_con.world) };
    }
}
