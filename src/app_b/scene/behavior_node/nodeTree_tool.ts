import { NpcType } from 'app_b/constant/npc_con';
import type { LibraryBooksStorC, SchoolSkillC } from 'app_b/ecs/component/class_store_c';
import type { LineUpC } from 'app_b/ecs/component/lineup_fun_c';
import type {
    NpcBehaviorEndCmdC,
    NpcCreateCmdC,
    NpcDestroyCmdC,
    NpcEnrolmentEndCmdC,
    NpcExpressionCmdC,
    NpcKnowledgeDirtyCmdC,
    StopClassShowCmdC,
    UnlockBreakC,
} from 'app_b/ecs/component/npc_cmd_c';
import type {
    BehaviorState,
    Flag,
    NpcDormancyStateC,
    NpcEventC,
    NpcFreeDataC,
    NpcInteractC,
    NpcPositionUpdateCmdC,
    NpcTypeC,
} from 'app_b/ecs/component/npc_fun_c';
import type { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import type {
    AnimationPlayCmdC,
    EffectPlayCmdC,
    NpcDirectionShowCmdC,
    NpcHideFlagShowCmdC,
    RecoveryPreModelCmdC,
    TipShowCmdC,
} from 'app_b/ecs/component/scene_fun_c';
import type {
    BehaviorUseTime,
    FlyersResultC,
    GlobalSchoolState,
    NpcInteractEnevtEndCmdC,
    NpcStartWaitEventCmdC,
} from 'app_b/ecs/component/school_fun_c';
import type { FlyersShowC, SendMoneyState, TrrigleDialog } from 'app_b/ecs/component/school_show_c';
import type { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import type { NpcGuideStateC, NpcGuideUnlockCmdC, NpcSpecialCheckCmdC } from 'app_b/scene/component/guide_unlock_c';
import type { TimelineC } from 'app_b/scene/component/timeline_c';
import { SubjectManage } from 'app_b/scene/manage/subject_manage';
import { pickByLife } from 'app_b/utils/dice_tool';
import { findPlaceOf } from 'app_b/utils/school_scene_tool';
import type { BehaviorTree } from 'zu_common/scene/component/behavior';
import type { AreaEventC, MoveC, PositionC, SpeedC } from 'zu_common/scene/component/common';
import type { GridC, LocIndexC, NodeLib, PreferbEntytyIndex, SceneNodeTree } from 'zu_common/scene/component/scene_c';
import type { MoveCmdC } from 'zu_common/scene/component/scene_cmd_c';
import type { Multi, Single } from 'zu_utils/util/ecs';

// ---- data that nodes can access

interface Singles {
    animationPlayCmd: AnimationPlayCmdC;
    behaviorUseTime: BehaviorUseTime;
    effectPlayCmd: EffectPlayCmdC;
    entryIndex: PreferbEntytyIndex;
    flyersResultC: FlyersResultC;
    flyersShowC: FlyersShowC;
    globalSchoolState: GlobalSchoolState;
    libraryBooksStorC: LibraryBooksStorC;
    newBieStepStorC: NewBieStepStorC;
    nodeLib: NodeLib;
    nodeTree: SceneNodeTree;
    npcBehaviorEndCmd: NpcBehaviorEndCmdC;
    npcCreateCmd: NpcCreateCmdC;
    npcDestroyCmd: NpcDestroyCmdC;
    npcDirectionShowCmd: NpcDirectionShowCmdC;
    npcEnrolmentEndCmd: NpcEnrolmentEndCmdC;
    npcExpressionCmd: NpcExpressionCmdC;
    npcGuideState: NpcGuideStateC;
    npcGuideUnlockCmd: NpcGuideUnlockCmdC;
    npcHideFlagShowCmd: NpcHideFlagShowCmdC;
    npcInteractEnevtEndCmd: NpcInteractEnevtEndCmdC;
    npcKnowledgeDirtyCmd: NpcKnowledgeDirtyCmdC;
    npcSpecialCheckCmd: NpcSpecialCheckCmdC;
    npcStartWaitEventCmd: NpcStartWaitEventCmdC;
    npcStoreC: NpcStoreC;
    recoveryPreModelCmd: RecoveryPreModelCmdC;
    schoolSkillC: SchoolSkillC;
    sendMoneyState: SendMoneyState;
    stopClassShowCmdC: StopClassShowCmdC;
    timeline: TimelineC;
    tipShowCmd: TipShowCmdC;
    trrigleDialog: TrrigleDialog;
    unlockBreak: UnlockBreakC;
}

interface Components {
    areaEvent: AreaEventC;
    behaviorState: BehaviorState;
    gridName: GridC;
    lineUp: LineUpC;
    loc: LocIndexC;
    move: MoveC;
    moveCmd: MoveCmdC;
    npcDormancyStateC: NpcDormancyStateC;
    npcEvent: NpcEventC;
    npcFreeData: NpcFreeDataC;
    npcInteract: NpcInteractC;
    npcPositionUpdateCmd: NpcPositionUpdateCmdC;
    npcType: NpcTypeC;
    position: PositionC;
    speed: SpeedC;
}

export function getSingleSceneFreeData<K extends keyof Singles>(tree: BehaviorTree, key: K): Singles[K] {
    return (tree.depend.fetchByKey(key) as Single<Singles[K]>).data;
}

export function getAllMultiSceneFreeData<K extends keyof Components>(tree: BehaviorTree, key: K): Multi<Components[K]> {
    return tree.depend.fetchByKey(key) as Multi<Components[K]>;
}

export function getMultiSceneFreeDataByEid<K extends keyof Components>(
    tree: BehaviorTree,
    entity: number,
    key: K,
): Components[K] | undefined {
    return getAllMultiSceneFreeData(tree, key).get(entity);
}

/** Returns a component of the tree's character. The character must have it. */
export function getMultiSceneFreeData<K extends keyof Components>(tree: BehaviorTree, key: K): Components[K] {
    return getMultiSceneFreeDataByEid(tree, tree.entity, key) as Components[K];
}

export const unameOf = (tree: BehaviorTree) =>
    getSingleSceneFreeData(tree, 'entryIndex').getUnameByEntry(tree.entity) ?? '';

// ---- what a character does when the school's state changes

const BUSY_FLAGS: Flag[] = ['isTruancy', 'punish', 'leave', 'notDesk', 'onGuide', 'stopClass'];

/**
 * Whether the character follows the school's daily schedule. Students don't before they enrol or while they are
 * punished, for example.
 */
export function followsTheDay(freeData: NpcFreeDataC): boolean {
    return freeData.getFreeData('enrolment') !== '0' && !BUSY_FLAGS.some((flag) => freeData.getSpecialState(flag));
}

/**
 * Returns the behaviour that the school's state defines for this type of character, at random if there are several;
 * undefined if there is none.
 */
function drawState(timeline: TimelineC, schoolState: string, type: number): string | null | undefined {
    const offers = timeline.getNpcStateList(schoolState, type);
    if (offers.length === 0) return undefined;
    const { k, v } = offers.length === 1 ? offers[0] : pickByLife(offers);
    return timeline.getBehaviorState(k, v);
}

export function findNpcStateBySchoolState(
    timeline: TimelineC,
    npcType: NpcTypeC,
    schoolState: string,
    freeData: NpcFreeDataC,
): string | null {
    const state = drawState(timeline, schoolState, npcType.ftype);
    return state && followsTheDay(freeData) ? state : null;
}

/**
 * With `freeData`, returns the behaviour for the school's state; null if there is none or the character doesn't follow
 * the daily schedule. Without `freeData`, sets the behaviour and returns whether there is one.
 */
export function changeNpcState(
    timeline: TimelineC,
    schoolState: string,
    npcType: NpcTypeC,
    behaviorState: BehaviorState,
    freeData: NpcFreeDataC,
): string | null;
export function changeNpcState(
    timeline: TimelineC,
    schoolState: string,
    npcType: NpcTypeC,
    behaviorState: BehaviorState,
): boolean;
export function changeNpcState(
    timeline: TimelineC,
    schoolState: string,
    npcType: NpcTypeC,
    behaviorState: BehaviorState,
    freeData?: NpcFreeDataC,
): string | null | boolean {
    if (freeData) return findNpcStateBySchoolState(timeline, npcType, schoolState, freeData);
    const state = drawState(timeline, schoolState, npcType.ftype);
    if (state === undefined) return false;
    behaviorState.set(state);
    return true;
}

/**
 * Sets the behaviour that the school's state defines for the character. Returns false if it has set one, so that the
 * running node fails; otherwise undefined.
 */
export function schoolControlNpc(tree: BehaviorTree, schoolState: string, timeline: TimelineC): false | undefined {
    const npcType = getMultiSceneFreeData(tree, 'npcType');
    const teaches = npcType.ftype === NpcType.tea && schoolState === 'have_class';
    if (
        teaches &&
        getMultiSceneFreeData(tree, 'npcFreeData').getFreeData('subject') !== SubjectManage.getCurrSubject()
    ) {
        return undefined;
    }
    const { used } = (tree.node ?? {}) as { used?: string | null };
    if (!changeNpcState(timeline, schoolState, npcType, getMultiSceneFreeData(tree, 'behaviorState'))) return undefined;
    clearPlans(tree);
    clearWaitRecoveryModel(tree, ['eff_songqian', 'eff_dianji']);
    npcBehaviorEnd(used, tree, false);
    return false;
}

/** Clears the planned next state and waiting time of a character that was interrupted. */
export function clearPlans(tree: BehaviorTree) {
    const data = getMultiSceneFreeData(tree, 'npcFreeData');
    for (const plan of ['afterDormancy', 'dormancyTime']) {
        if (data.getBehaviorData(plan)) data.setBehavior(plan, null);
    }
}

type Reaction = (tree: BehaviorTree, schoolState: string, isBreak: boolean) => boolean;

const AT_A_PLACE: readonly (string | null)[] = ['go_using', 'go_leave_lineup', 'go_lineup'];

/**
 * Whether the school's new state may interrupt a waiting or walking character, by type. It may always interrupt other
 * types.
 */
const REACTIONS: Record<number, Reaction> = {
    [NpcType.tea]: (tree, schoolState) =>
        schoolState === 'have_class' ||
        schoolState === 'night' ||
        !AT_A_PLACE.includes(getMultiSceneFreeData(tree, 'behaviorState').get()),
    [NpcType.stu](tree, schoolState, isBreak) {
        const freeData = getMultiSceneFreeData(tree, 'npcFreeData');
        if (schoolState === 'leave_school') return !freeData.getSpecialState('isTruancy');
        if (schoolState !== 'enter_school') return isBreak && followsTheDay(freeData);
        for (const flag of ['isTruancy', 'leave', 'punish'] as const) freeData.setSpecial(flag, false);
        // Doesn't interrupt students who have come to enrol.
        return isBreak && freeData.getFreeData('enrolment') !== '0';
    },
    [NpcType.rew]: (_tree, schoolState) => schoolState === 'leave_school',
    [NpcType.par]: () => false,
};

/** Reacts to the school's new state in a waiting or walking node. Returns false if the node fails, else undefined. */
export function schoolInfluenceNpcBehavior(tree: BehaviorTree, stopMove: boolean, isBreak = true): false | undefined {
    const schoolState = getSingleSceneFreeData(tree, 'globalSchoolState').get() ?? '';
    const reacts = REACTIONS[getMultiSceneFreeData(tree, 'npcType').ftype];
    if (reacts && !reacts(tree, schoolState, isBreak)) return undefined;
    const result = schoolControlNpc(tree, schoolState, getSingleSceneFreeData(tree, 'timeline'));
    if (result === false && stopMove) stopNpcMove(tree);
    return result;
}

// ---- what characters do

/** Stops the character at the end of its current step. */
export function stopNpcMove(tree: BehaviorTree) {
    getMultiSceneFreeData(tree, 'move').arr.length = 0;
    playAnimation(tree, 'idle');
}

export function playAnimation(tree: BehaviorTree, key: string) {
    getSingleSceneFreeData(tree, 'animationPlayCmd').appointAnimation(tree.entity, key);
}

/** Clears the work state of a chef, such as "cook". Does nothing for other characters. */
export function clearDormancyState(tree: BehaviorTree) {
    const state = getMultiSceneFreeDataByEid(tree, tree.entity, 'npcDormancyStateC');
    if (state?.get()) state.set(null);
}

/** Returns the animation that an activity needs at the character's place; undefined if it needs no special one. */
function animationAtPlace(tree: BehaviorTree, used: string): string | undefined {
    if (used !== 'palyground_used' && used !== 'toilet_used') return undefined;
    const place = getMultiSceneFreeData(tree, 'npcFreeData').getBehaviorData<number>('byusedId') ?? 0;
    const name = getSingleSceneFreeData(tree, 'entryIndex').getUnameByEntry(place);
    if (used === 'palyground_used') return name?.includes('horibar') ? 'play02' : 'play03';
    return name?.includes('urinal') ? 'idle' : undefined;
}

/** Plays the animation and the effects of an activity. */
export function accordingUsedOrDormancySetEffect(
    used: string | null | undefined,
    tree: BehaviorTree,
    animationKey: string | null = null,
    time: number | null = null,
) {
    if (!used) return;
    const animation = animationAtPlace(tree, used) ?? animationKey;
    if (animation) playAnimation(tree, animation);
    else getSingleSceneFreeData(tree, 'animationPlayCmd').addState(used, tree.entity);
    const type = getMultiSceneFreeDataByEid(tree, tree.entity, 'npcType')?.ftype;
    if (!type) return;
    const effects = getSingleSceneFreeData(tree, 'effectPlayCmd');
    if (type === NpcType.stu || type === NpcType.che) effects.addState(used, tree.entity, time);
    else effects.manageEffect(tree.entity, type, used);
}

/** Removes the character's effects, except those in `keep`. */
export function clearWaitRecoveryModel(tree: BehaviorTree, keep: string[] | null = null) {
    getSingleSceneFreeData(tree, 'recoveryPreModelCmd').setClear(tree.entity, null, keep);
}

/** Reports that an activity or the enrolment has ended. `success` is false after an interruption. */
export function npcBehaviorEnd(used: string | null | undefined, tree: BehaviorTree, success: boolean) {
    if (used) getSingleSceneFreeData(tree, 'npcBehaviorEndCmd').set({ eid: tree.entity, success, state: used });
}

export const hasEnrolled = (freeData: NpcFreeDataC) => !!Number.parseInt(freeData.getFreeData('enrolment') ?? '', 10);

/** Enrols the student. */
export function stuEnrolmentSuccess(tree: BehaviorTree, freeData: NpcFreeDataC) {
    if (getMultiSceneFreeData(tree, 'npcType').ftype !== NpcType.stu) return;
    if (!hasEnrolled(freeData)) freeData.setFreeData('enrolment', '1');
    getSingleSceneFreeData(tree, 'npcEnrolmentEndCmd').update();
    getSingleSceneFreeData(tree, 'npcStoreC').setEnrolmentMap(unameOf(tree));
    getSingleSceneFreeData(tree, 'npcKnowledgeDirtyCmd').info = { eid: tree.entity, add: true };
    npcBehaviorEnd('enrolment', tree, true);
}

/** Returns the terrain id at the position of a node. A room's pieces have one even before they are built. */
export const calculationNeedPointIndex = findPlaceOf;

export function addNpcInPos(
    tree: BehaviorTree,
    behavior: string | null = null,
    npcType: number = NpcType.stu,
    position: readonly number[] = [0, 0, 0],
) {
    getSingleSceneFreeData(tree, 'npcCreateCmd').createNpc(behavior, npcType, position);
}
