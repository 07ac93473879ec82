import { save_con } from 'app_a/cmd/data_con';
import { initAreaRoomList } from 'app_b/cfg/roomPlan/RoomPlan.struct';
import { PRE_POINT } from 'app_b/constant/lineup_con';
import { NpcType } from 'app_b/constant/npc_con';
import { BuffCmdSingle } from 'app_b/ecs/component/school_cmd_c';
import { NpcPatrolNum } from 'app_b/scene/component/npc_c';
import { getCloserPoint, getSpecifyNeighbor } from 'app_b/utils/path_tool';
import type { BehaviorNodeCfg, BehaviorTree, Result } from 'zu_common/scene/component/behavior';
import { ActionNode, findPlace, isBuilt, setTarget } from './action_node';
import {
    getAllMultiSceneFreeData,
    getMultiSceneFreeData,
    getMultiSceneFreeDataByEid,
    getSingleSceneFreeData,
} from './nodeTree_tool';

// ---- the patrol

interface Door {
    uname: string;
    /** Offset from the door to the cell where the director stands. */
    step: [dx: number, dz: number];
}

/** Doors of the classrooms. Rooms 4 to 6 have theirs in another wall. */
const DOORS: Record<string, Door> = Object.fromEntries(
    initAreaRoomList().map((room, i): [string, Door] => [
        room,
        i < 3 ? { uname: `${room}$cla01_door02`, step: [-1, 0] } : { uname: `${room}$cla04_door01`, step: [0, 1] },
    ]),
);

/** Targets the next door of the patrol. */
export class TestFindNodeByUnameNode extends ActionNode {
    alternative: string | null = null;
    idx: number | null = null;

    protected override configure({ alternative = null, idx = null, state = '' }: BehaviorNodeCfg) {
        Object.assign(this, { alternative, idx, state });
    }

    override enter1(tree: BehaviorTree): Result {
        const rooms = initAreaRoomList().filter((room) => isBuilt(tree, room));
        const patrol = save_con.world.single(NpcPatrolNum);
        if (rooms.length === 0) return this.giveUp(tree, 'go_processing_jobs');
        if (patrol.getPaNum() >= rooms.length) {
            patrol.set(0);
            return false;
        }
        if (this.idx) {
            setTarget(tree, this.idx);
            return true;
        }
        const { uname, step } = DOORS[rooms[patrol.getPaNum()]];
        const door = findPlace(tree, uname);
        if (door === null) return this.giveUp(tree, null);
        const other = this.alternative ? findPlace(tree, this.alternative) : null;
        const here = getMultiSceneFreeData(tree, 'loc').value;
        const nearer = other && here ? getCloserPoint(here, door, other) : door;
        setTarget(tree, getSpecifyNeighbor(nearer, ...step), this.alternative);
        return true;
    }

    private giveUp(tree: BehaviorTree, state: string | null): false {
        getMultiSceneFreeData(tree, 'behaviorState').set(state);
        return false;
    }
}

/** Ends the director's visit to a classroom: triggers the effects of the director's card. */
export class BreakSleepState extends ActionNode {
    override enter1(tree: BehaviorTree): Result {
        const card = Number.parseInt(getMultiSceneFreeData(tree, 'npcFreeData').getFreeData('bufftype') ?? '', 10);
        const patrol = save_con.world.single(NpcPatrolNum);
        // Count up afterwards: the effects find the classroom by this counter.
        save_con.world.single(BuffCmdSingle).setInfo(card, null);
        patrol.set(patrol.getPaNum() + 1);
        return true;
    }
}

export class GoPatrol extends ActionNode {
    override enter1(tree: BehaviorTree): Result {
        const gate = PRE_POINT.SHCOOL_ENTER;
        const place = isBuilt(tree, gate) ? findPlace(tree, gate) : null;
        if (place === null) return false;
        setTarget(tree, place, gate);
        return true;
    }
}

// ---- others

/** Lets all students leave the Thinking room. */
export class StopStuNode extends ActionNode {
    override enter1(tree: BehaviorTree): Result {
        const types = getAllMultiSceneFreeData(tree, 'npcType');
        for (const [eid, state] of getAllMultiSceneFreeData(tree, 'behaviorState').iter()) {
            if (state.get() !== 'go_blackroom' || types.get(eid)?.ftype !== NpcType.stu) continue;
            state.set('go_classroom');
            getMultiSceneFreeDataByEid(tree, eid, 'npcFreeData')?.setSpecial('punish', false);
            // Interrupts the waiting node, which would otherwise continue.
            getMultiSceneFreeDataByEid(tree, eid, 'npcEvent')?.appear(null);
        }
        return true;
    }
}

/** Starts the sponsor's offer when she arrives. */
export class RewardNpcArriveNode extends ActionNode {
    override enter1(tree: BehaviorTree): Result {
        getSingleSceneFreeData(tree, 'sendMoneyState').state = true;
        return true;
    }
}

/** Sets the chef's work, for example cooking. */
export class ChefDormancyTypeNode extends ActionNode {
    protected override configure({ state }: BehaviorNodeCfg) {
        this.state = state;
    }

    override enter1(tree: BehaviorTree): Result {
        const dormancy = getMultiSceneFreeData(tree, 'npcDormancyStateC');
        if (dormancy.get() !== this.state) dormancy.set(this.state);
        return true;
    }
}
