import { globalBtLibList, statesOfRoles } from 'app_b/tempdata/bt_data';
import { expect, test } from 'vitest';
import type { BehaviorNodeCfg } from 'zu_common/scene/component/behavior';

const roles = globalBtLibList.flatMap((trees) => Object.entries(trees));

/** Returns the states to which a node and the nodes below it lead. */
const nextStates = ({ afterAction, child, children = [] }: BehaviorNodeCfg): string[] => [
    ...([afterAction].flat() as (string | null)[]).filter((state) => typeof state === 'string'),
    ...[...children, ...(child ? [child] : [])].flatMap(nextStates),
];

test.each(roles)('every step of a %s leads to a state that the role knows', (name, tree) => {
    expect(nextStates(tree).filter((state) => !statesOfRoles[name].includes(state))).toEqual([]);
});
