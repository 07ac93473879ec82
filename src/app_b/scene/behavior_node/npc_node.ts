import { NpcType } from 'app_b/constant/npc_con';
import type { Fact } from 'app_b/ecs/component/npc_fun_c';
import { scaledBySkill } from 'app_b/scene/manage/npc_skill_manage';
import { pickByLife, schoolDice } from 'app_b/utils/dice_tool';
import { getCloserPoint } from 'app_b/utils/path_tool';
import {
    type BehaviorNodeCfg,
    type BehaviorTree,
    ConditionNode,
    type EventType,
    type NodeParent,
    type Result,
    SleepNode,
    type StoreEvent,
    ValueCondition,
} from 'zu_common/scene/component/behavior';
import { ZUSYS } from 'zu_sys/index';
import {
    ActionNode,
    findPlace,
    hasArrived,
    isBuilt,
    isWalking,
    nextArrivalCheck,
    setTarget,
    startWalking,
} from './action_node';
import {
    accordingUsedOrDormancySetEffect,
    addNpcInPos,
    changeNpcState,
    clearDormancyState,
    clearPlans,
    clearWaitRecoveryModel,
    findNpcStateBySchoolState,
    followsTheDay,
    getMultiSceneFreeData,
    getMultiSceneFreeDataByEid,
    getSingleSceneFreeData,
    npcBehaviorEnd,
    playAnimation,
    schoolInfluenceNpcBehavior,
    stopNpcMove,
    unameOf,
} from './nodeTree_tool';

const MODULE = 'app_b/scene/behavior_node/npc_node';

/** The two students that the first guide follows. */
export const GUIDED_STUDENTS = ['school01$p_mod_student011', 'school01$p_mod_student022'];

const isGuided = (tree: BehaviorTree) =>
    getSingleSceneFreeData(tree, 'newBieStepStorC').isNewbie && GUIDED_STUDENTS.includes(unameOf(tree));

// ---- choosing the target

/** Targets a point, usually by its name. */
export class FindNodeByUnameNode extends ActionNode {
    uname: string | null = null;
    source = 'cfg';
    alternative: string | null = null;
    idx: number | null = null;

    protected override configure({ uname, source, state, alternative, idx }: BehaviorNodeCfg) {
        Object.assign(this, { uname, source, state, alternative, idx });
    }

    override enter1(tree: BehaviorTree): Result {
        if (this.idx) {
            setTarget(tree, this.idx);
            return true;
        }
        const data = getMultiSceneFreeData(tree, 'npcFreeData');
        let name = this.source === 'data' ? data.getFreeData(this.state as Fact) : this.uname;
        let place = name ? findPlace(tree, name) : null;
        if (!name || place === null) {
            getMultiSceneFreeData(tree, 'behaviorState').set(null);
            return false;
        }
        const other = this.alternative ? findPlace(tree, this.alternative) : null;
        const here = getMultiSceneFreeData(tree, 'loc').value;
        if (other !== null && here && getCloserPoint(here, place, other) === other) {
            name = this.alternative as string;
            place = other;
        }
        setTarget(tree, place, name);
        return true;
    }
}

/** Targets the facility that a queue has assigned. */
export class FindNodeByLineUpNode extends ActionNode {
    override enter1(tree: BehaviorTree): Result {
        const name = getMultiSceneFreeData(tree, 'npcFreeData').getBehaviorData('currentTarget');
        const place = isBuilt(tree, name) ? findPlace(tree, name as string) : null;
        if (place === null) {
            // The facility has been removed meanwhile.
            getMultiSceneFreeData(tree, 'behaviorState').set(null);
            return false;
        }
        setTarget(tree, place);
        return true;
    }
}

/** Targets a random cell in an area of the grid. */
export class SpecifiedGridScopeRandomNode extends ActionNode {
    grideScope: string | null = null;
    source = 'cfg';
    current: string | null = null;

    protected override configure({ grideScope, source, state, current }: BehaviorNodeCfg) {
        Object.assign(this, { grideScope, source, state, current });
    }

    override enter1(tree: BehaviorTree): Result {
        if (this.current === 'go_rest' && getSingleSceneFreeData(tree, 'newBieStepStorC').isNewbie) return true;
        const data = getMultiSceneFreeData(tree, 'npcFreeData');
        const scope = this.source === 'data' ? data.getFreeData(this.state as Fact) : this.grideScope;
        const { grid } = getMultiSceneFreeData(tree, 'gridName');
        const cells =
            grid?.searchWithKeyValue('typeId', scope ?? '')?.filter(({ cellType }) => cellType === WALKABLE) ?? [];
        // If no cell is walkable, the character stays where it is.
        const place = cells.length > 0 ? pickByLife(cells).terrainID : getMultiSceneFreeData(tree, 'loc').value;
        setTarget(tree, place);
        return true;
    }
}

const WALKABLE = 1;

/** Stores the places for `MultipointMoveToNode`. `uname` lists their terrain ids or names. */
export class FindMultipointNode extends ActionNode {
    uname: (number | string)[] = [];

    protected override configure({ uname }: BehaviorNodeCfg) {
        this.uname = uname;
    }

    override enter1(tree: BehaviorTree): Result {
        const places = this.uname
            .map((point) => (typeof point === 'number' || !isBuilt(tree, point) ? point : findPlace(tree, point)))
            .filter((place) => typeof place === 'number');
        const last = this.uname[this.uname.length - 1];
        const data = getMultiSceneFreeData(tree, 'npcFreeData');
        data.setBehavior('multipoint', places);
        data.setBehavior('currentTarget', typeof last === 'string' ? last : null);
        return places.length > 0;
    }
}

// ---- walking

const savePosition = (tree: BehaviorTree) =>
    getMultiSceneFreeData(tree, 'npcPositionUpdateCmd').update(getMultiSceneFreeData(tree, 'position').value);

const WALK_EVENTS: ReadonlySet<string> = new Set(['globalSchoolState', 'npcEvent', 'flyersResultC']);

/** Walks to the target. */
export class MoveToCurrentTargetCellNode extends ActionNode {
    isBreak = true;

    protected override configure({ state, isBreak = true }: BehaviorNodeCfg) {
        this.state = state ?? '';
        this.isBreak = isBreak;
    }

    override enter1(tree: BehaviorTree): Result {
        if (this.state === 'go_rest' && getSingleSceneFreeData(tree, 'newBieStepStorC').isNewbie) return true;
        if (hasArrived(tree)) {
            // A bell may have rung between the last step and the arrival check, which saves the position.
            savePosition(tree);
            return true;
        }
        startWalking(tree);
        playAnimation(tree, this.state === 'go_diningroom_eat_ok' ? 'take' : isGuided(tree) ? 'run' : 'walk');
        getSingleSceneFreeData(tree, 'npcHideFlagShowCmd').info = { eid: tree.entity, state: true };
        return undefined;
    }

    override waitNextTime(tree: BehaviorTree) {
        return nextArrivalCheck(tree);
    }

    override waitEvent() {
        return WALK_EVENTS;
    }

    override timeEnter1(tree: BehaviorTree): Result {
        if (isWalking(tree)) return undefined;
        playAnimation(tree, 'idle');
        savePosition(tree);
        return true;
    }

    override eventEnter1(tree: BehaviorTree, key: string): Result {
        if (key === 'globalSchoolState') return schoolInfluenceNpcBehavior(tree, true, this.isBreak);
        if (key === 'flyersResultC') return takeFlyer(tree);
        stopNpcMove(tree);
        clearForEvent(tree, ['eff_songqian']);
        return false;
    }
}

/**
 * Walks to the point where characters join a queue. The queue is notified when a character enters that cell; this node
 * notifies it for a character that already stood there.
 */
export class MoveToLineNode extends MoveToCurrentTargetCellNode {
    private asked = '';

    protected override configure(cfg: BehaviorNodeCfg) {
        super.configure(cfg);
        this.asked = cfg.asked;
    }

    /** Never succeeds immediately: the queue only accepts a character while this node is running. */
    override enter1(tree: BehaviorTree): Result {
        super.enter1(tree);
        return undefined;
    }

    override timeEnter1(tree: BehaviorTree): Result {
        const result = super.timeEnter1(tree);
        const isUnanswered = getMultiSceneFreeData(tree, 'behaviorState').get() === this.asked;
        const line = getMultiSceneFreeData(tree, 'npcFreeData').getBehaviorData('currentTarget');
        if (result && isUnanswered && line) notifyArrival(tree, line);
        return result;
    }
}

/** Notifies a place as if the character had just entered it. A queue may assign a facility before this returns. */
function notifyArrival(tree: BehaviorTree, uname: string) {
    const point = getSingleSceneFreeData(tree, 'entryIndex').getEntryByUname(uname) ?? 0;
    const area = getMultiSceneFreeDataByEid(tree, point, 'areaEvent');
    if (area) area.value = { srcId: tree.entity, enter: true };
}

/**
 * Clears the plans of a character that an event has interrupted. Truants also lose their effects, except those in
 * `keep`.
 */
export function clearForEvent(tree: BehaviorTree, keep: string[] | null = null) {
    clearPlans(tree);
    if (getMultiSceneFreeData(tree, 'npcEvent').event === 'play_truant') clearWaitRecoveryModel(tree, keep);
}

const FLYER_READING_MS = [500, 1000] as const;

/**
 * Lets a parent read the flyer that the player has handed over, and then go home. A convinced parent leaves a child
 * behind.
 */
function takeFlyer(tree: BehaviorTree): Result {
    const { id, result } = getSingleSceneFreeData(tree, 'flyersResultC');
    if (id !== tree.entity) return undefined;
    stopNpcMove(tree);
    const data = getMultiSceneFreeData(tree, 'npcFreeData');
    getMultiSceneFreeData(tree, 'behaviorState').set(null);
    data.setBehavior('afterDormancy', 'go_schoolgate');
    data.setBehavior('dormancyTime', schoolDice().life.nextInt(...FLYER_READING_MS));
    if (result) {
        addNpcInPos(tree, 'go_enrolment', NpcType.stu, [...getMultiSceneFreeData(tree, 'position').value]);
        getSingleSceneFreeData(tree, 'flyersShowC').id = tree.entity;
    }
    getSingleSceneFreeData(tree, 'npcExpressionCmd').setExpression(tree.entity, result ? 'happy' : 'angry', false);
    return false;
}

const SCHOOL_EVENTS: ReadonlySet<string> = new Set(['globalSchoolState']);

/** Walks to all places that `FindMultipointNode` has stored. */
export class MultipointMoveToNode extends ActionNode {
    isBreak = true;

    protected override configure({ isBreak = true }: BehaviorNodeCfg) {
        this.isBreak = isBreak;
    }

    override enter1(tree: BehaviorTree): Result {
        return this.walkToNext(tree);
    }

    override waitNextTime(tree: BehaviorTree) {
        return nextArrivalCheck(tree);
    }

    override waitEvent() {
        return this.isBreak ? SCHOOL_EVENTS : undefined;
    }

    override timeEnter1(tree: BehaviorTree): Result {
        return isWalking(tree) ? undefined : this.walkToNext(tree);
    }

    override eventEnter1(tree: BehaviorTree): Result {
        return schoolInfluenceNpcBehavior(tree, true);
    }

    private walkToNext(tree: BehaviorTree): Result {
        const place = getMultiSceneFreeData(tree, 'npcFreeData').getBehaviorData<number[]>('multipoint')?.shift();
        if (place === undefined) return true;
        setTarget(tree, place);
        startWalking(tree);
        return undefined;
    }
}

// ---- waiting and using

/** Waits for a while. `used` is the character's activity meanwhile; null if it only waits. */
export abstract class UseNode extends SleepNode {
    used: string | null = null;
    animationKey: string | null = null;
    /** Effects that aren't removed when the time is over. */
    protected kept: string[] | null = null;

    override async init(tree: BehaviorTree, parent: NodeParent, cfg: BehaviorNodeCfg) {
        await super.init(tree, parent, { ...cfg, value: cfg.value ?? DEFAULT_WAIT_MS });
        this.used = cfg.used ?? null;
        this.animationKey = cfg.animationKey ?? null;
    }

    override enter1(tree: BehaviorTree): Result {
        const useTime = this.used ? this.useTime(tree, this.used) : null;
        if (useTime === null) super.enter1(tree);
        else tree.args[this.id - 1] = tree.frame.data.curTime + useTime;
        accordingUsedOrDormancySetEffect(this.used, tree, this.animationKey, useTime);
        return undefined;
    }

    /** Returns the duration of an activity in simulated milliseconds; `DEFAULT_WAIT_MS` if the table has none. */
    protected useTime(tree: BehaviorTree, used: string): number {
        return getSingleSceneFreeData(tree, 'behaviorUseTime').getTime(used) ?? DEFAULT_WAIT_MS;
    }

    override timeEnter1(tree: BehaviorTree): Result {
        tree.args[this.id - 1] = 0;
        clearWaitRecoveryModel(tree, this.kept);
        npcBehaviorEnd(this.used, tree, true);
        return true;
    }
}

const DEFAULT_WAIT_MS = 3000;
const GUIDED_USES = ['paycost_used', 'eat_used'];
/** Id of the skill that makes clerks faster. */
const QUICK_CLERK = 102001;

const WAIT_EVENTS: ReadonlySet<string> = new Set(['globalSchoolState', 'npcEvent', 'destroyAdNpcCmd', 'unlockBreak']);

export class DormancyNode extends UseNode {
    shield = false;

    override async init(tree: BehaviorTree, parent: NodeParent, cfg: BehaviorNodeCfg) {
        await super.init(tree, parent, cfg);
        this.shield = !!cfg.shield;
        this.kept = [
            'eff_songqian',
            'eff_dianji',
            ...(this.shield ? ['eff_book01', 'eff_book02'] : []),
            ...(this.used === 'diningroom_used' ? ['eff_food'] : []),
        ];
    }

    override enter1(tree: BehaviorTree): Result {
        super.enter1(tree);
        const data = getMultiSceneFreeData(tree, 'npcFreeData');
        const once = data.getBehaviorData<number>('dormancyTime');
        if (!once) return undefined;
        tree.args[this.id - 1] = tree.frame.data.curTime + once;
        data.setBehavior('dormancyTime', null);
        return undefined;
    }

    protected override useTime(tree: BehaviorTree, used: string): number {
        const time = GUIDED_USES.includes(used) && isGuided(tree) ? DEFAULT_WAIT_MS : super.useTime(tree, used);
        return used === 'paycost_used'
            ? time * scaledBySkill(getSingleSceneFreeData(tree, 'schoolSkillC'), QUICK_CLERK)
            : time;
    }

    override waitEvent() {
        return WAIT_EVENTS;
    }

    override timeEnter1(tree: BehaviorTree): Result {
        super.timeEnter1(tree);
        clearDormancyState(tree);
        return true;
    }

    override eventEnter1(tree: BehaviorTree, key: string, _event: StoreEvent, _type: EventType): Result {
        return INTERRUPTIONS[key]?.(tree);
    }
}

/** Reactions to events during a wait. False ends the wait early. */
const INTERRUPTIONS: Record<string, (tree: BehaviorTree) => Result> = {
    globalSchoolState: (tree) => schoolInfluenceNpcBehavior(tree, false),
    npcEvent(tree) {
        clearForEvent(tree, ['eff_songqian']);
        return false;
    },
    unlockBreak(tree) {
        if (getSingleSceneFreeData(tree, 'unlockBreak').get().eid !== tree.entity) return undefined;
        const next = getMultiSceneFreeData(tree, 'npcFreeData').getBehaviorData('checkAfter') ?? null;
        getMultiSceneFreeData(tree, 'behaviorState').set(next);
        return false;
    },
    destroyAdNpcCmd(tree) {
        if (getMultiSceneFreeData(tree, 'npcType').ftype !== NpcType.rew) return undefined;
        getMultiSceneFreeData(tree, 'behaviorState').set('go_schoolgate');
        return false;
    },
};

// ---- what comes next

/** Whether the character is in the state `value`. */
export class CheckCondition extends ValueCondition {
    override async init(tree: BehaviorTree, parent: NodeParent, cfg: BehaviorNodeCfg) {
        await super.init(tree, parent, cfg);
        this.value = cfg.value ?? null;
    }

    override look(tree: BehaviorTree): string | null {
        return getMultiSceneFreeData(tree, 'behaviorState').get() ?? null;
    }
}

/** Whether the character's state is missing from the list `value`. Logs an error if so. */
export class FilterCondition extends ConditionNode {
    value: (string | null)[] = [];

    override async init(tree: BehaviorTree, parent: NodeParent, cfg: BehaviorNodeCfg) {
        await super.init(tree, parent, cfg);
        this.value = cfg.value;
    }

    override condition(tree: BehaviorTree): boolean {
        const state = getMultiSceneFreeData(tree, 'behaviorState').get() ?? null;
        if (this.value.includes(state)) return false;
        if (ZUSYS.Log.cc.error(MODULE)) ZUSYS.Log.log('ConditionNode error ', state);
        return true;
    }
}

/** Sets the character's next state: the one stored in `afterDormancy`, otherwise the node's `afterAction`. */
export class ActionOverNode extends ActionNode {
    afterAction: string | string[] | null = null;
    returnValue = false;

    protected override configure({ afterAction = null, returnValue = false }: BehaviorNodeCfg) {
        this.afterAction = afterAction;
        this.returnValue = returnValue;
    }

    override enter1(tree: BehaviorTree): Result {
        const data = getMultiSceneFreeData(tree, 'npcFreeData');
        const left = data.getBehaviorData('afterDormancy');
        if (left) data.setBehavior('afterDormancy', null);
        const next = Array.isArray(this.afterAction) ? pickByLife(this.afterAction) : this.afterAction;
        getMultiSceneFreeData(tree, 'behaviorState').set(left || next);
        return this.returnValue;
    }
}

/** Gives an idle character the behaviour of the school's current state, once per state. */
export class StandOverNode extends ActionNode {
    override enter1(tree: BehaviorTree): Result {
        const behavior = getMultiSceneFreeData(tree, 'behaviorState');
        const data = getMultiSceneFreeData(tree, 'npcFreeData');
        const schoolState = getSingleSceneFreeData(tree, 'globalSchoolState').get();
        if (behavior.get() || !schoolState || schoolState === data.getBehaviorData('timeInfo')) return true;
        data.setBehavior('timeInfo', schoolState);
        const timeline = getSingleSceneFreeData(tree, 'timeline');
        const next = findNpcStateBySchoolState(timeline, getMultiSceneFreeData(tree, 'npcType'), schoolState, data);
        behavior.set(next);
        return true;
    }
}

/** Marks the school's current state as taken up. Otherwise, the character would soon go home or come to school again. */
export class StateTakenUpNode extends ActionNode {
    override enter1(tree: BehaviorTree): Result {
        const schoolState = getSingleSceneFreeData(tree, 'globalSchoolState').get();
        getMultiSceneFreeData(tree, 'npcFreeData').setBehavior('timeInfo', schoolState);
        return true;
    }
}

export class TriggerSpecificBlockNode extends ActionNode {
    uname = '';

    protected override configure({ uname }: BehaviorNodeCfg) {
        this.uname = uname;
    }

    override enter1(tree: BehaviorTree): Result {
        notifyArrival(tree, this.uname);
        return true;
    }
}

// ---- missing rooms and facilities

/**
 * Succeeds if a room or facility is built. If not, sets the next state and stores what the character was about to do.
 */
export class NpcInspectTargetNode extends ActionNode {
    uname = '';
    source: string | null = null;
    nextState: string | null = null;
    current: string | null = null;

    protected override configure({ uname, source, nextState, current }: BehaviorNodeCfg) {
        Object.assign(this, { uname, source, nextState, current });
    }

    override enter1(tree: BehaviorTree): Result {
        openGuideTalk(tree);
        const data = getMultiSceneFreeData(tree, 'npcFreeData');
        if (isBuilt(tree, this.source === 'data' ? data.getFreeData(this.uname as Fact) : this.uname)) return true;
        getMultiSceneFreeData(tree, 'behaviorState').set(this.nextState);
        if (this.current) data.setBehavior('checkBefore', this.current);
        return false;
    }
}

/** Dialogues of the first guide by step. Each starts when its student looks for a room or facility. */
const GUIDE_TALKS: Record<number, { student: string; dialogId: number }> = {
    8: { student: GUIDED_STUDENTS[0], dialogId: 11 },
    9: { student: GUIDED_STUDENTS[1], dialogId: 22 },
};

function openGuideTalk(tree: BehaviorTree) {
    const { isNewbie, step } = getSingleSceneFreeData(tree, 'newBieStepStorC');
    const talk = isNewbie ? GUIDE_TALKS[step] : undefined;
    if (talk?.student === unameOf(tree)) getSingleSceneFreeData(tree, 'trrigleDialog').dialogId = talk.dialogId;
}

/** Handles a missing room or facility. `GuideUnlockSys` may let the student ask for it. */
export class NpcInspectEndNode extends ActionNode {
    override enter1(tree: BehaviorTree): Result {
        const data = getMultiSceneFreeData(tree, 'npcFreeData');
        const missesDesk = data.getBehaviorData('checkBefore') === 'go_classroom';
        if (missesDesk && isBuilt(tree, data.getFreeData('classDesk'))) {
            // The desk has been built meanwhile.
            getMultiSceneFreeData(tree, 'behaviorState').set('go_classroom');
            return true;
        }
        const standsByDesk = missesDesk && !getSingleSceneFreeData(tree, 'newBieStepStorC').isNewbie;
        if (standsByDesk) data.setSpecial('notDesk', true);
        getMultiSceneFreeData(tree, 'behaviorState').set(standsByDesk ? null : 'go_classroom');
        getSingleSceneFreeData(tree, 'npcGuideUnlockCmd').set(tree.entity);
        return true;
    }
}

export class NpcUnlockEffectNode extends ActionNode {
    override enter1(tree: BehaviorTree): Result {
        const data = getMultiSceneFreeData(tree, 'npcFreeData');
        getSingleSceneFreeData(tree, 'npcExpressionCmd').setExpression(tree.entity, 'angry', true);
        const image = data.getBehaviorData('guideImage');
        if (image) {
            getSingleSceneFreeData(tree, 'effectPlayCmd').setInteract(tree.entity, image, 'eff_tishi');
            data.setBehavior('guideImage', null);
        }
        data.setSpecial('onGuide', true);
        return true;
    }
}

export class NpcGuideUnlockEndNode extends ActionNode {
    override enter1(tree: BehaviorTree): Result {
        const data = getMultiSceneFreeData(tree, 'npcFreeData');
        const behavior = getMultiSceneFreeData(tree, 'behaviorState');
        const schoolState = getSingleSceneFreeData(tree, 'globalSchoolState').get() ?? '';
        data.setSpecial('onGuide', false);
        const timeline = getSingleSceneFreeData(tree, 'timeline');
        const next = changeNpcState(timeline, schoolState, getMultiSceneFreeData(tree, 'npcType'), behavior, data);
        // Without a next state, a student who asked for a shop would stay at its door.
        behavior.set(next ?? (followsTheDay(data) ? 'go_classroom' : null));
        getSingleSceneFreeData(tree, 'npcGuideState').switchState(tree.entity);
        return true;
    }
}

export class StopClassNode extends ActionNode {
    override enter1(tree: BehaviorTree): Result {
        if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log('罢课的学生行为树', tree.entity);
        getSingleSceneFreeData(tree, 'stopClassShowCmdC').id = tree.entity;
        getMultiSceneFreeData(tree, 'npcFreeData').setSpecial('stopClass', true);
        return true;
    }
}

// ---- appearance

/** Turns the character in the direction that `UseDirectionC` has for its target. */
export class GetDirectionNode extends ActionNode {
    override enter1(tree: BehaviorTree): Result {
        const target = getMultiSceneFreeData(tree, 'npcFreeData').getBehaviorData('currentTarget');
        if (target) getSingleSceneFreeData(tree, 'npcDirectionShowCmd').data = { eid: tree.entity, target };
        return true;
    }
}

/** Shows the character when `hide` is set, and hides it when not. */
export class NpcSwitchHideFlagNode extends ActionNode {
    hide = false;

    protected override configure({ hide }: BehaviorNodeCfg) {
        this.hide = !!hide;
    }

    override enter1(tree: BehaviorTree): Result {
        clearWaitRecoveryModel(tree);
        getSingleSceneFreeData(tree, 'npcHideFlagShowCmd').info = { eid: tree.entity, state: this.hide };
        return true;
    }
}

export class NpcAppointAnimationNode extends ActionNode {
    key = 'idle';

    protected override configure({ key = 'idle' }: BehaviorNodeCfg) {
        this.key = key;
    }

    override enter1(tree: BehaviorTree): Result {
        playAnimation(tree, this.key);
        return true;
    }
}
