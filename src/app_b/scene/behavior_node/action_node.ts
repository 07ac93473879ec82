import {
    type BehaviorNodeCfg,
    type BehaviorTree,
    DoActionNode,
    type NodeParent,
} from 'zu_common/scene/component/behavior';
import { calculationNeedPointIndex, getMultiSceneFreeData, getSingleSceneFreeData } from './nodeTree_tool';

/** The base of the characters' actions. What its record says is read once: all characters of a role share the node. */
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

export const stands = (tree: BehaviorTree, uname: string | null | undefined) =>
    !!uname && !!getSingleSceneFreeData(tree, 'nodeTree').getPreferObjByName(uname);

/** Where the character wants to go, and to what. Without a name it keeps the one that it has. */
export function setTarget(tree: BehaviorTree, place: number, name?: string | null) {
    const data = getMultiSceneFreeData(tree, 'npcFreeData');
    if (name !== undefined) data.setBehavior('currentTarget', name);
    data.setBehavior('currentPoint', place);
}

// ---- walking

/** So often a walker looks whether it has arrived, in milliseconds of simulated time. */
const LOOK = 200;

export const isWalking = (tree: BehaviorTree) => getMultiSceneFreeData(tree, 'speed').moving;

/** There is no need to look before the way is over. */
export function nextLook(tree: BehaviorTree) {
    let left = 0;
    for (const { duration } of getMultiSceneFreeData(tree, 'move').arr) left += duration;
    return tree.frame.data.curTime + LOOK * Math.max(1, Math.ceil(left / LOOK));
}

const goalOf = (tree: BehaviorTree) =>
    getMultiSceneFreeData(tree, 'npcFreeData').getBehaviorData<number>('currentPoint');

/** Whoever is still on a step has only left the place, or comes to it. */
export const isThere = (tree: BehaviorTree) =>
    !isWalking(tree) && getMultiSceneFreeData(tree, 'loc').value === goalOf(tree);

export function setOut(tree: BehaviorTree) {
    // What is left of another way would come first.
    getMultiSceneFreeData(tree, 'move').arr.length = 0;
    getMultiSceneFreeData(tree, 'moveCmd').targetLoc = goalOf(tree);
}
