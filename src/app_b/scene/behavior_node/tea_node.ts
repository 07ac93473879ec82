import type { Fact } from 'app_b/ecs/component/npc_fun_c';
import { SubjectManage } from 'app_b/scene/manage/subject_manage';
import type { BehaviorNodeCfg, BehaviorTree, Result } from 'zu_common/scene/component/behavior';
import { ActionNode, isBuilt } from './action_node';
import { getMultiSceneFreeData, getSingleSceneFreeData } from './nodeTree_tool';

/** Succeeds if the teacher has a class now. If not, sends the teacher to work at the office. */
export class TeacherPlatformCheck extends ActionNode {
    wiatDataKey: string | null = null;

    protected override configure({ wiatDataKey }: BehaviorNodeCfg) {
        this.wiatDataKey = wiatDataKey ?? null;
    }

    override enter1(tree: BehaviorTree): Result {
        const data = getMultiSceneFreeData(tree, 'npcFreeData');
        const platform = this.wiatDataKey && data.getFreeData(this.wiatDataKey as Fact);
        if (isBuilt(tree, platform) && data.getFreeData('subject') === SubjectManage.getCurrSubject()) return true;
        getMultiSceneFreeData(tree, 'behaviorState').set('go_processing_jobs');
        return false;
    }
}

/** Turns the teacher to the students. */
export class TeacherDirectionNode extends ActionNode {
    override enter1(tree: BehaviorTree): Result {
        const target = getMultiSceneFreeData(tree, 'npcFreeData').getFreeData('platform');
        if (target) getSingleSceneFreeData(tree, 'npcDirectionShowCmd').data = { eid: tree.entity, target };
        return true;
    }
}
