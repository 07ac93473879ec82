import { PRE_POINT } from 'app_b/constant/lineup_con';
import { NpcType } from 'app_b/constant/npc_con';
import type { BehaviorTree, Result } from 'zu_common/scene/component/behavior';
import { ActionNode, isBuilt, setTarget } from './action_node';
import { getAllMultiSceneFreeData, getMultiSceneFreeData } from './nodeTree_tool';

export class ChaseStudent extends ActionNode {
    override enter1(tree: BehaviorTree): Result {
        return isBuilt(tree, PRE_POINT.SHCOOL_ENTER);
    }
}

/** Sends all truants to the Thinking room. */
export class SnatchStudent extends ActionNode {
    override enter1(tree: BehaviorTree): Result {
        const types = getAllMultiSceneFreeData(tree, 'npcType');
        for (const [eid, state] of getAllMultiSceneFreeData(tree, 'behaviorState').iter()) {
            if (state.get() === 'play_truant' && types.get(eid)?.ftype === NpcType.stu) state.set('go_blackroom');
        }
        return true;
    }
}

const WALKABLE = 1;
const POST = 36;

export class GoSecurityRoom extends ActionNode {
    override enter1(tree: BehaviorTree): Result {
        const cells = getMultiSceneFreeData(tree, 'gridName').grid?.list ?? [];
        const post = cells.filter(({ cellType }) => cellType === WALKABLE)[POST];
        if (post) setTarget(tree, post.terrainID);
        return true;
    }
}
