import { initAreaRoomList } from 'app_b/cfg/roomPlan/RoomPlan.struct';
import { ClassroomBindStoreC } from 'app_b/ecs/component/class_store_c';
import { NpcFreeDataC, NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import { LoginMainEndCmdC } from 'app_b/ecs/component/school_fun_c';
import {
    AppointState,
    type RedPoint,
    RedPointState,
    TaskReceivState,
    TaskReceivStateFlag,
} from 'app_b/ecs/component/school_show_c';
import { ActionStoreC, DecorationStoreC, FlyersC, TaskStoreC } from 'app_b/ecs/component/school_store_c';
import { getRoomBindStore } from 'app_b/utils/npc_fun_tool';
import { byNamegetRealPre } from 'app_b/utils/school_scene_tool';
import { checkUnlockingConditions } from 'app_c/task/tool/task_tool';
import { Entity, listenModify, type Multi, type World } from 'zu_utils/util/ecs';
import { getRecruitCfg, getTaskCfg } from './logic_util';

const TEACHER = 3;
const CHEF = 4;
const CLERK = 6;

/** Badges of the main screen, by type of staff. */
export const RecruitNpcType: Record<number, RedPoint> = { [TEACHER]: 'tea', [CHEF]: 'chef', [CLERK]: 'fin' };

const builtClassrooms = () => initAreaRoomList().filter((room) => byNamegetRealPre(room)).length;

/** Sets the badges in `RedPointState`: an award to claim, staff to hire, posts to fill. */
export class RedPointSys {
    private world!: World;

    setup(world: World) {
        this.world = world;
    }

    @listenModify(DecorationStoreC)
    listenTask() {
        this.badgeTask();
        this.badgeStaff();
        this.badgePosts();
    }

    @listenModify(NpcStoreC)
    listenTaskbyNpc() {
        this.listenTask();
    }

    @listenModify(ActionStoreC)
    listenTaskByAction() {
        this.badgeTask();
    }

    @listenModify(TaskReceivState)
    undateTask() {
        if (this.world.single(TaskReceivState).info?.state === TaskReceivStateFlag.success) this.set('task', false);
    }

    @listenModify(AppointState)
    undateAppoint() {
        this.badgePosts();
    }

    @listenModify(LoginMainEndCmdC)
    loadRedPoint() {
        this.badgeStaff();
        this.badgePosts();
        this.set('task', this.isTaskDone());
    }

    private set = (badge: RedPoint, isOn: boolean) => this.world.single(RedPointState).setRedPoint(badge, isOn);

    /**
     * Sets the badge `task` if the task is done. It stays set until the award is claimed. No screen shows it: the task
     * button reads the task's progress itself.
     */
    private badgeTask() {
        if (this.isTaskDone()) this.set('task', true);
    }

    private isTaskDone() {
        const task = getTaskCfg(this.world.single(TaskStoreC).getCurrentTask());
        const people = this.world.single(NpcStoreC).npcNum;
        const actions = this.world.single(ActionStoreC).getList();
        const { info } = this.world.single(DecorationStoreC);
        return checkUnlockingConditions(
            task,
            info,
            people,
            actions,
            this.world.single(ClassroomBindStoreC),
            this.world.single(FlyersC),
        );
    }

    private badgeStaff() {
        for (const [type, badge] of Object.entries(RecruitNpcType)) this.set(badge, this.isWanted(Number(type)));
    }

    private isWanted(type: number): boolean {
        const rooms = builtClassrooms();
        const count = this.world.single(NpcStoreC).npcNum.get(type)?.length ?? 0;
        if (type === TEACHER) return 2 * rooms > count;
        const workplace = getRecruitCfg(type)?.beforeRoom;
        const isReady = workplace && this.world.single(DecorationStoreC).getUnlockList().includes(workplace);
        return Boolean(isReady) && count === 0 && rooms > 0;
    }

    private badgePosts() {
        const free = this.world.fetchComponent(Entity, NpcFreeDataC) as Multi<NpcFreeDataC>;
        const types = this.world.fetchComponent(Entity, NpcTypeC) as Multi<NpcTypeC>;
        const isOpen = initAreaRoomList()
            .slice(0, builtClassrooms())
            .some((room) => {
                const { Chinese, Math: maths, Master } = getRoomBindStore(room, free, types);
                return Chinese === null || maths === null || Master === null;
            });
        this.set('appo', isOpen);
    }
}
