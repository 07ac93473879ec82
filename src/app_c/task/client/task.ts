import { save_con } from 'app_a/cmd/data_con';
import { notifyMsg } from 'app_a/util/notice';
import { popNew } from 'app_a/util/open';
import { openWidgetAnim } from 'app_a/util/public.wcss';
import { NpcType } from 'app_b/constant/npc_con';
import { ClassroomBindStoreC } from 'app_b/ecs/component/class_store_c';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import { TaskReceiveCmdC } from 'app_b/ecs/component/school_cmd_c';
import {
    ActionStoreC,
    type Decoration,
    DecorationStoreC,
    FlyersC,
    NewBieStepStorC,
    TaskStoreC,
} from 'app_b/ecs/component/school_store_c';
import { Interaction } from 'app_b/scene/manage/interaction_manage';
import { waitWidgetName } from 'app_b/scene/system/school_ui_sys';
import { decomposeUname } from 'app_b/utils/school_decoration_tool';
import { byNamegetTransform, moveToSecondOrgPre, roomGuide } from 'app_b/utils/school_scene_show_tool';
import { PageManage } from 'app_b/widget/utils/page_manage';
import type { TaskCfg } from 'app_c/cfg/task/task.struct';
import { startDialog } from 'app_c/newbie/client/dialogues_sys/dialogues_util';
import { getTaskCfg } from 'app_c/task/client/task_data';
import {
    analysisAward,
    checkUnlockingConditions,
    type GuideTarget,
    getGuioTargetUnlock,
    splitDes,
    TaskType,
} from 'app_c/task/tool/task_tool';
import { followSchool } from 'app_c/widget/tool/follow_school';
import { PopUp } from 'app_c/widget/tool/pop_up';
import { close } from 'zu_gui/main';
import { Forelet } from 'zu_gui/widget/forelet';
import { ZUSYS } from 'zu_sys/index';

export { getTaskCfg };

interface Props {
    /** Whether the first guide points at the button that claims the award. */
    newbieTip?: boolean;
    complete: boolean;
    cfg?: TaskCfg;
    name?: string;
    describe?: string;
    next?: number;
    award?: number;
    awardType?: number;
    /** The description in parts, alternately plain and highlighted. */
    desShow: string[];
}

const MODULE = 'app_c/task/client/task';
const WIDGET_NAME = 'app_c-task-client-task';
/** Task to recruit students. Its "go" button also points at the flyers until the player has tapped them. */
const FLYER_TASK = { id: 3, name: '招揽8个学生' };
/** Distance along the z axis from a node to the camera's target. */
const CAMERA_OFFSET = 8;

export const taskForelet = new Forelet();

function lookAt(uname: string) {
    const node = byNamegetTransform(uname);
    if (node) Interaction.cameraMoveToTarget({ x: node.position.x, z: node.position.z - CAMERA_OFFSET }, false);
}

/** Shows the current task and its award, and leads to where it can be done. */
export class Task extends PopUp<Props, { task: TaskStoreC; decoration: Decoration }> {
    /** Whether the award was claimed. The next task is set then, but the page still shows the old one. */
    private isClaimed = false;

    override create() {
        super.create();
        this.state = {
            task: save_con.world.single(TaskStoreC),
            decoration: save_con.world.single(DecorationStoreC).info,
        };
        PageManage.addPage(WIDGET_NAME, taskForelet, this);
        PageManage.setBlockPage(WIDGET_NAME);
        followSchool(this, waitWidgetName.task, taskForelet);
        this.read();
    }

    override firstPaint() {
        super.firstPaint();
        openWidgetAnim(this.panel);
    }

    taskUpdata() {
        if (this.isClaimed) return;
        this.read();
        this.paint();
    }

    eventProgress() {
        return save_con.world.single(ActionStoreC).getList();
    }

    /** Claims the award and closes the page. */
    receive() {
        if (this.isClaimed) return;
        this.isClaimed = true;
        save_con.world.single(TaskReceiveCmdC).id = this.state.task.getCurrentTask();
        if (this.props.newbieTip) {
            this.props.newbieTip = false;
            const group = 1000 * (100 + save_con.world.single(NewBieStepStorC).step);
            startDialog(group);
        }
        this.autoClose();
    }

    /** Leads the player to the place where the task can be done. */
    taskGuio() {
        const { cfg } = this.props;
        if (save_con.world.single(NewBieStepStorC).isNewbie || !cfg) return;
        const target = getGuioTargetUnlock(cfg, this.state.decoration);
        const ways: Record<number, (target: GuideTarget) => void> = {
            [TaskType.unlock]: ({ unlock }) => this.unlockTask(unlock!),
            [TaskType.recruit]: (one) => this.recruitTask(one),
            [TaskType.fuzzy]: ({ fuzzy }) => this.fuzzyTask(fuzzy),
            [TaskType.appoint]: () => this.appointTask(),
        };
        ways[target.type ?? 0]?.(target);
    }

    /** Leads to the room with this lock, or to the piece of furniture with this full name. */
    unlockTask(name: string) {
        this.closePage();
        if (name.includes('lock') && !name.includes('_')) {
            const uname = `school01$${name}`;
            roomGuide(uname);
            lookAt(uname);
            popNew('app_c-decoration-client-unlock_areaRoom-unlock_areaRoom', { areaPrefix: name, taskTips: true });
            return;
        }
        const parts = decomposeUname(name);
        if (parts) Interaction.areaRoomHit(parts.parent, parts.nodeName, parts.uname);
        else if (ZUSYS.Log.cc.error(MODULE)) ZUSYS.Log.log('不是有效的建筑设施, error Funciton : decomposeUname');
    }

    recruitTask({ recruit: [npcType], unlock }: GuideTarget) {
        this.closePage();
        if (!npcType) return;
        if (npcType !== NpcType.stu) {
            popNew('app_c-recruit-client-recruit_details-recruit_details', { npcType });
            return;
        }
        const isFirst = this.state.task.getCurrentTask() === FLYER_TASK.id || this.props.name === FLYER_TASK.name;
        if (isFirst && !save_con.world.single(NewBieStepStorC).flyAd) notifyMsg('guideFlyAd');
        if (unlock) moveToSecondOrgPre(unlock);
    }

    fuzzyTask(room?: string) {
        if (room) lookAt(room);
        this.closePage();
    }

    appointTask() {
        this.closePage();
        popNew('app_c-appoint-client-appoint_page-appoint_page');
    }

    closePage() {
        if (!save_con.world.single(NewBieStepStorC).isNewbie) this.autoClose();
    }

    autoClose() {
        if (this.isClosing) return;
        PageManage.clear(WIDGET_NAME);
        this.shrinkAway(() => close(this));
    }

    private read() {
        const { task, decoration } = this.state;
        const id = task.getCurrentTask();
        if (!id) return;
        const cfg = getTaskCfg()?.get(id);
        if (!cfg) {
            this.props = { desShow: [], complete: false };
            // A page can't be closed while it is being created.
            setTimeout(() => this.closePage());
            return;
        }
        const award = analysisAward(cfg);
        const complete = checkUnlockingConditions(
            cfg,
            decoration,
            save_con.world.single(NpcStoreC).npcNum,
            this.eventProgress(),
            save_con.world.single(ClassroomBindStoreC),
            save_con.world.single(FlyersC),
        );
        const { name, describe, next } = cfg;
        const { newbieTip } = this.props;
        const desShow = splitDes(describe, ['【', '】']);
        this.props = { newbieTip, complete, cfg, name, describe, next, award: award?.v, awardType: award?.k, desShow };
    }
}
