import { globalBtLibList, statesOfRoles } from 'app_b/tempdata/bt_data';
import { expect, test } from 'vitest';
import type { BehaviorNodeCfg } from 'zu_common/scene/component/behavior';

const roles = globalBtLibList.flatMap((trees) => Object.entries(trees));

/** Returns the next states that are configured for a node and the nodes below it. */
const nextStates = ({ afterAction, nextState, child, children = [] }: BehaviorNodeCfg): string[] => [
    ...([afterAction, nextState].flat() as (string | null)[]).filter((state) => typeof state === 'string'),
    ...[...children, ...(child ? [child] : [])].flatMap(nextStates),
];

test.each(roles)('every next state configured for a %s is one that the role knows', (name, tree) => {
    expect(nextStates(tree).filter((state) => !statesOfRoles[name].includes(state))).toEqual([]);
});
