import type { BehaviorNodeCfg } from 'zu_common/scene/component/behavior';

const FOLDER = 'app_b/scene/behavior_node';

const npc = (name: string, fields?: object): BehaviorNodeCfg => ({ class: `${name}@${FOLDER}/npc_node`, ...fields });
export const stu = (name: string, fields?: object) => ({ class: `${name}@${FOLDER}/stu_node`, ...fields });
export const tea = (name: string, fields?: object) => ({ class: `${name}@${FOLDER}/tea_node`, ...fields });
export const special = (name: string, fields?: object) => ({ class: `${name}@${FOLDER}/special_node`, ...fields });
export { npc };

// ---- single steps

/**
 * Walks to the target. Queues only accept walkers with the matching `state`. With `isBreak` false, the only bell that
 * interrupts a student's walk is the one at the end of the school day.
 */
export const getMoveBt = (state: string | null = null, isBreak = true) =>
    npc('MoveToCurrentTargetCellNode', { state, isBreak });

export const getDirectionBt = () => npc('GetDirectionNode');

/**
 * Sets the character's next state: the one that is stored as `afterDormancy`, otherwise `afterAction` or a random one
 * of its elements.
 */
export const getOverBt = (afterAction: string | string[] | null = null, returnValue = false) =>
    npc('ActionOverNode', { afterAction, returnValue });

export const getOverBtBySchoolState = () => npc('StandOverNode');

export const getCheckBt = (value: string | null) => npc('CheckCondition', { value });

/**
 * Targets a random cell in the area `grideScope` or, if `source` is "data", in the area that the character's free data
 * stores under `state`.
 */
export const getRandomGridBt = (
    grideScope: string | null,
    source = 'cfg',
    state: string | null = null,
    current: string | null = null,
) => npc('SpecifiedGridScopeRandomNode', { grideScope, source, state, current });

/** Waits, or uses something for as long as that takes. With `shield`, books stay on the desk. */
export const getDormancyBt = (used: string | null, value = 3000, shield = false) =>
    npc('DormancyNode', { used, value, shield });

export const getNpcSwitchHideBt = (hide: boolean) => npc('NpcSwitchHideFlagNode', { hide });

export const getNpcPlayAppointBt = (key = 'idle') => npc('NpcAppointAnimationNode', { key });

/**
 * Targets the node `uname` or, if `source` is "data", the node whose name the character's free data stores under
 * `state`.
 */
export const getFindUnameBt = (
    uname: string | null,
    source: string,
    state: string | null = null,
    alternative: string | null = null,
) => npc('FindNodeByUnameNode', { uname, source, state, alternative });

export const getTriggerBt = (uname: string) => npc('TriggerSpecificBlockNode', { uname });

export const getInspectBt = (
    uname: string,
    current: string,
    source: string | null = null,
    nextState: string | null = null,
) => npc('NpcInspectTargetNode', { uname, source, nextState, current });

export const findPoint = (uname: string) => getFindUnameBt(uname, 'cfg');
/** Targets the place stored under `key` in the character's free data. */
export const findOwn = (key: string) => getFindUnameBt(null, 'data', key);
export const wait = (milliseconds: number, keepsBooks = false) => getDormancyBt(null, milliseconds, keepsBooks);
export const use = (key: string) => getDormancyBt(key);

// ---- several steps

/** Steps that follow each other as long as they succeed, for characters in one state. */
export const inState = (state: string | null, ...children: BehaviorNodeCfg[]): BehaviorNodeCfg => ({
    class: 'AndNode',
    preCondition: getCheckBt(state),
    children,
});

const oneOf = (...children: BehaviorNodeCfg[]): BehaviorNodeCfg => ({ class: 'OrNode', children });

/** Goes to the facility that a queue has assigned, and uses it. */
export const toUse = (nextState: string | null, used: string, moveState = 'go_using'): BehaviorNodeCfg[] => [
    npc('FindNodeByLineUpNode'),
    getMoveBt(moveState),
    getDirectionBt(),
    use(used),
    getOverBt(nextState),
];

const QUEUE_CHECK_MS = 500;

/**
 * Waits in a queue until a facility is free, and uses it. A character that is called away leaves with its new state.
 *
 * @param asked the state in which the character came. It still has that state if no queue has reacted
 */
export const getLineUpLoopNode = (nextState: string, used: string, asked: string | null = null): BehaviorNodeCfg => ({
    class: 'LoopNode',
    args: [],
    resetNodes: [],
    breakType: false,
    child: oneOf(
        {
            class: 'AndNode',
            preCondition: npc('FilterCondition', { value: ['go_lineup', 'go_using'] }),
            children: [getCheckBt(asked), getOverBt(null)],
        },
        inState('go_lineup', getMoveBt('go_lineup'), wait(QUEUE_CHECK_MS)),
        inState('go_using', ...toUse(nextState, used)),
    ),
});

/**
 * Uses the facility that a queue has assigned, or leaves if there was none. Without `used`, only sets `okState` instead
 * of using the facility.
 *
 * @param asked the state in which the character came. It still has that state if no queue has reacted
 */
export const getLineUpOnceNode = (
    leaveState: string | null,
    okState: string | null,
    used: string | null = null,
    afterUse: string | null = null,
    asked: string | null = null,
): BehaviorNodeCfg =>
    oneOf(
        inState('go_using', ...(used ? toUse(afterUse, used) : [getOverBt(okState)])),
        inState('go_leave_lineup', getOverBt(leaveState)),
        ...(asked ? [inState(asked, getOverBt(leaveState))] : []),
    );
