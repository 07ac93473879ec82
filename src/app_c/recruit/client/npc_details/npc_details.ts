import { save_con } from 'app_a/cmd/data_con';
import { notifyMsg } from 'app_a/util/notice';
import { popNew } from 'app_a/util/open';
import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import { NpcType } from 'app_b/constant/npc_con';
import { RecruitNpcCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { NpcFreeDataC } from 'app_b/ecs/component/npc_fun_c';
import { byEidgetRealUname } from 'app_b/utils/school_scene_tool';
import type { Staff } from 'app_c/recruit/staff';
import { Entity } from 'zu_utils/util/ecs';

const JOBS: Record<number, string> = { [NpcType.tea]: '老师', [NpcType.che]: '厨师' };

interface Props {
    currNpc: Staff;
}

/** Details of an employee, with buttons to dismiss them and, for a teacher, to appoint them. */
export class NpcDetailPage extends WidgetWithDefaults<Props> {
    get isTeacher() {
        return this.props.currNpc.type === NpcType.tea;
    }

    get job() {
        return JOBS[this.props.currNpc.type] ?? '会计';
    }

    /** Label above the name. */
    get role() {
        const { isMaster, subject } = this.props.currNpc;
        if (isMaster) return '班主任';
        if (subject) return subject === 'Chinese' ? '语文老师' : '数学老师';
        return this.job;
    }

    dismiss() {
        const { id, type } = this.props.currNpc;
        const { world } = save_con;
        const cfgId = Number.parseInt(world.fetchData(Entity, NpcFreeDataC).get(id)?.getFreeData('cfgId') ?? '', 10);
        world.single(RecruitNpcCmdC).setCmd(type, false, cfgId, byEidgetRealUname(id));
        this.leave();
    }

    appoint() {
        popNew('app_c-appoint-client-appoint_page-appoint_page', { npcId: this.props.currNpc.id });
        this.leave();
    }

    closePage() {
        this.ok?.();
    }

    /** Closes this page and the staff screen behind it. */
    private leave() {
        this.closePage();
        notifyMsg('ev-closeReDe');
    }
}
