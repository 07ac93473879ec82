import { openSchool } from 'content/school/open';
import { expect, test } from 'vitest';
import { DoActionNode, type TreeNode } from 'zu_common/scene/component/behavior';
import { BehaviorLib } from 'zu_common/scene/single/global';
import { WAKING_KEYS } from './behavior_con';

type Parts = Partial<Record<'child' | 'preCondition' | 'truePostPosition' | 'falsePostPosition', TreeNode>>;

function* nodesBelow(node: TreeNode | undefined): Generator<TreeNode> {
    if (!node) return;
    yield node;
    const { child, preCondition, truePostPosition, falsePostPosition } = node as Parts;
    const { children = [] } = node as { children?: TreeNode[] };
    for (const part of [child, preCondition, truePostPosition, falsePostPosition, ...children]) yield* nodesBelow(part);
}

test('WAKING_KEYS holds exactly the keys that behaviour trees wait for', async () => {
    const { world } = await openSchool();
    const trees = [...world.single(BehaviorLib).map.values()];
    const actions = trees.flatMap(({ root }) => [...nodesBelow(root)]).filter((node) => node instanceof DoActionNode);
    const awaited = actions.flatMap((node) => [...(node.waitEvent(trees[0]) ?? [])]);
    expect([...new Set(awaited)].sort()).toEqual([...WAKING_KEYS].sort());
});
