import {
    type BehaviorNodeCfg,
    type BehaviorTree,
    DoActionNode,
    type NodeParent,
} from 'zu_common/scene/component/behavior';
import { calculationNeedPointIndex, getMultiSceneFreeData, getSingleSceneFreeData } from './nodeTree_tool';

/**
 * Base class for actions of characters. Reads its configuration once, because all characters of a role share the node.
 */
export abstract class ActionNode extends DoActionNode {
    override async init(tree: BehaviorTree, parent: NodeParent, cfg: BehaviorNodeCfg) {
        await super.init(tree, parent, cfg);
        this.configure(cfg);
    }

    protected configure(_cfg: BehaviorNodeCfg) {}
}

// ---- places

export const findPlace = (tree: BehaviorTree, uname: string) =>
    calculationNeedPointIndex(uname, getSingleSceneFreeData(tree, 'nodeLib'), getSingleSceneFreeData(tree, 'nodeTree'));

export const isBuilt = (tree: BehaviorTree, uname: string | null | undefined) =>
    !!uname && !!getSingleSceneFreeData(tree, 'nodeTree').getPreferObjByName(uname);

/** Sets the cell that the character walks to, and the name of its target. If `name` is undefined, the old one stays. */
export function setTarget(tree: BehaviorTree, place: number, name?: string | null) {
    const data = getMultiSceneFreeData(tree, 'npcFreeData');
    if (name !== undefined) data.setBehavior('currentTarget', name);
    data.setBehavior('currentPoint', place);
}

// ---- walking

/** The time until the next arrival check is a multiple of this, in simulated milliseconds. */
const ARRIVAL_CHECK_MS = 200;

export const isWalking = (tree: BehaviorTree) => getMultiSceneFreeData(tree, 'speed').moving;

/** Returns the time of the next arrival check, estimated from the duration of the remaining steps. */
export function nextArrivalCheck(tree: BehaviorTree) {
    let left = 0;
    for (const { duration } of getMultiSceneFreeData(tree, 'move').arr) left += duration;
    return tree.frame.data.curTime + ARRIVAL_CHECK_MS * Math.max(1, Math.ceil(left / ARRIVAL_CHECK_MS));
}

const goalOf = (tree: BehaviorTree) =>
    getMultiSceneFreeData(tree, 'npcFreeData').getBehaviorData<number>('currentPoint');

/** Whether the character stands on its target cell. During a step it doesn't, although `loc` may name that cell. */
export const hasArrived = (tree: BehaviorTree) =>
    !isWalking(tree) && getMultiSceneFreeData(tree, 'loc').value === goalOf(tree);

export function startWalking(tree: BehaviorTree) {
    // Remove the remaining steps of an earlier path, which would be walked first.
    getMultiSceneFreeData(tree, 'move').arr.length = 0;
    getMultiSceneFreeData(tree, 'moveCmd').targetLoc = goalOf(tree);
}
