import { TASK_INTERVAL_TIME, TASK_LAST_TIME } from 'app_b/cfg/basics/basics.struct';
import { NpcType } from 'app_b/constant/npc_con';
import { BehaviorState, NpcFreeDataC, NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import { RecoveryPreModelCmdC, StageRewardStartCmdC } from 'app_b/ecs/component/scene_fun_c';
import { HandleTaskCmd, RewardGetCmdC, SkillCmdC } from 'app_b/ecs/component/school_cmd_c';
import { GlobalSchoolState, NpcInteractPickCmdC } from 'app_b/ecs/component/school_fun_c';
import { CurrencyStoreC, RewardBuffC, StageStoreC, StarStoreC } from 'app_b/ecs/component/school_store_c';
import { NpcPatrolNum } from 'app_b/scene/component/npc_c';
import { RewardC, RewardStateC, RewardType } from 'app_b/scene/component/reward_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { findBuffEffect } from 'app_b/scene/manage/buff_manage';
import { FilterAppointNpc, getAllNpcEntityId } from 'app_b/utils/npc_fun_tool';
import { getTotalSec } from 'app_b/utils/school_time_tool';
import { openSchool, type School } from 'content/school/open';
import { beforeEach, expect, test } from 'vitest';
import { BehaviorC } from 'zu_common/scene/component/behavior';
import { Entity } from 'zu_utils/util/ecs';

const SECOND = 62.5;

let school: School;
const time = () => school.world.single(TimelineC).schoolTimeInfo;
const isRunning = () => !school.world.single(RewardStateC).state;

/** Runs the school until the condition is true. Returns how many game seconds that took. */
function runUntil(condition: () => boolean, max = 720): number {
    const start = getTotalSec(school.world.single(TimelineC));
    const passed = () => getTotalSec(school.world.single(TimelineC)) - start;
    while (!condition() && passed() < max) school.run(SECOND / 4);
    expect(passed()).toBeLessThan(max);
    return passed();
}

/** Requests tasks until one of this type comes. */
function askFor(type: RewardType) {
    for (let i = 0; i < 5; i++) {
        school.world.single(HandleTaskCmd).deal();
        runUntil(isRunning);
        if (school.world.single(RewardC).getReward().type === type) return school.world.single(RewardC).getReward();
        school.world.single(RewardStateC).resetState();
    }
    throw new Error(`no ${type}`);
}

beforeEach(async () => {
    school = await openSchool();
});

test('a task ends after a minute without any screen, and the next follows after the pause', () => {
    runUntil(() => time().sec === 300);
    school.world.single(RewardStateC).resetState();
    runUntil(isRunning);
    const { timer } = school.world.single(RewardStateC);
    expect(runUntil(() => !isRunning())).toBe(timer);
    const pause = runUntil(isRunning);
    // The task may wait for a lesson, in which a student can fall asleep.
    expect(pause).toBeGreaterThanOrEqual(TASK_INTERVAL_TIME);
    expect(pause).toBeLessThan(TASK_INTERVAL_TIME + 35);
}, 30_000);

test('the student of a task is protected from events until it is over', () => {
    runUntil(() => time().sec === 400);
    const { npcId, taskId, pos } = askFor(RewardType.FIND);
    const data = school.world.fetchData(Entity, NpcFreeDataC).get(npcId)!;
    expect(data.getSpecialState('onTask')).toBe(true);
    expect(taskId).toBeGreaterThan(0);
    expect(pos?.some((axis) => axis !== 0)).toBe(true);
    runUntil(() => !isRunning());
    expect(data.getSpecialState('onTask')).toBe(false);
}, 30_000);

test('a restart in the middle of a task releases its student', async () => {
    const isHeld = () =>
        [...school.world.fetchData(Entity, NpcFreeDataC).iter().values()].some((data) =>
            data.getSpecialState('onTask'),
        );
    runUntil(() => time().sec === 400);
    askFor(RewardType.FIND);
    // This change of state triggers a snapshot.
    school.world.single(GlobalSchoolState).set('class_break');
    school.run(3);
    expect(isHeld()).toBe(true);
    await new Promise((resolve) => setTimeout(resolve));
    school = await openSchool({ save: school.save });
    expect(isHeld()).toBe(false);
}, 30_000);

test.each(['is tapped', 'is left alone'])(
    'a student who sleeps in class continues with the lesson when he %s',
    (how) => {
        runUntil(() => time().sec === 320);
        const { npcId } = askFor(RewardType.SLEEP);
        const state = school.world.fetchData(Entity, BehaviorState).get(npcId)!;
        expect(state.get()).toBe('doze_off');
        if (how === 'is tapped') school.world.single(NpcInteractPickCmdC).pickEid(npcId);
        else school.run(12 * SECOND);
        expect(state.get()).toBe('go_statrClass');
    },
    30_000,
);

test('the player can still tap a student whom the patrol has woken, until the time is over', () => {
    runUntil(() => time().sec === 320);
    const { world } = school;
    const { npcId } = askFor(RewardType.SLEEP);
    let hasBubble = true;
    world.fetchSingle(RecoveryPreModelCmdC)?.addModifyListener(() => {
        const { eid, effName, shield } = world.single(RecoveryPreModelCmdC).getInfo();
        if (eid === npcId && !effName && !shield?.includes('eff_dianji')) hasBubble = false;
    });
    const room = world.fetchData(Entity, NpcFreeDataC).get(npcId)?.getFreeData('classRoom');
    world.single(NpcPatrolNum).set(Number(room?.slice(-1)) - 1);
    findBuffEffect('awaken')!(world, 1, null);
    school.run(5 * SECOND);
    expect(world.fetchData(Entity, BehaviorState).get(npcId)!.get()).toBe('go_statrClass');
    expect(hasBubble).toBe(true);
    school.run(7 * SECOND);
    expect(hasBubble).toBe(false);
}, 30_000);

test('a student who wakes up after the lesson doesn’t have to stay', () => {
    runUntil(() => time().sec === 346);
    const [student] = getAllNpcEntityId(NpcType.stu, school.world.fetchData(Entity, NpcTypeC));
    const state = school.world.fetchData(Entity, BehaviorState).get(student)!;
    state.set('doze_off');
    school.run(SECOND);
    school.world.single(NpcInteractPickCmdC).pickEid(student);
    school.run(SECOND);
    expect(state.get()).not.toBe('go_statrClass');
}, 30_000);

test('a reward adds money and a star, and the next question is a different one', () => {
    const before = school.world.single(CurrencyStoreC).hasCurrency();
    const index = school.world.single(StageStoreC).getTaskIndex();
    school.world.single(RewardGetCmdC).setReward(120, 1);
    expect(school.world.single(CurrencyStoreC).hasCurrency()).toBe(before + 120);
    expect([school.world.single(StarStoreC).totalStars, school.world.single(StageStoreC).getTaskIndex()]).toEqual([
        1,
        index + 1,
    ]);
    const first = askFor(RewardType.QA).taskId;
    school.world.single(RewardStateC).resetState();
    school.world.single(RewardGetCmdC).setReward(0);
    expect(askFor(RewardType.QA).taskId).not.toBe(first);
}, 30_000);

test('questions keep their order at every start, so that none comes twice', async () => {
    const { taskId } = askFor(RewardType.QA);
    school = await openSchool();
    school.run(100 * SECOND);
    expect(askFor(RewardType.QA).taskId).toBe(taskId);
}, 30_000);

test('nobody falls asleep on the way to the lesson', () => {
    runUntil(() => time().sec === 302);
    const findWalkers = () =>
        FilterAppointNpc.screenBehaviorStateNpc(
            getAllNpcEntityId(NpcType.stu, school.world.fetchData(Entity, NpcTypeC)),
            school.world.fetchData(Entity, BehaviorC),
            'go_statrClass',
        );
    expect(findWalkers().length).toBeGreaterThan(10);
    for (let i = 0; i < 3; i++) {
        const walkers = findWalkers();
        school.world.single(HandleTaskCmd).deal();
        school.run(1.5 * SECOND);
        const { type, npcId } = school.world.single(RewardC).getReward();
        if (type === RewardType.SLEEP) expect(walkers).not.toContain(npcId);
        school.world.single(RewardStateC).resetState();
    }
}, 30_000);

test('with five stars tasks wait for the skill, which lasts 300 seconds', () => {
    school.world.single(StarStoreC).addTotal(5);
    school.world.single(HandleTaskCmd).deal();
    school.run(60 * SECOND);
    expect(isRunning()).toBe(false);
    school.world.single(SkillCmdC).releaseSkills();
    expect([school.world.single(StarStoreC).totalStars, school.world.single(StageRewardStartCmdC).getInfo()]).toEqual([
        0,
        true,
    ]);
    expect(runUntil(() => !school.world.single(StageRewardStartCmdC).getInfo())).toBe(5);
    expect(runUntil(() => !school.world.single(RewardBuffC).state)).toBe(295);
}, 30_000);

test('in a school without students, all kinds of tasks become questions and searches, which last a minute', () => {
    for (const [eid, { ftype }] of [...school.world.fetchData(Entity, NpcTypeC).iter()]) {
        if (ftype === NpcType.stu) school.world.destroyEntity(Entity, eid);
    }
    for (let kind = 0; kind < 3; kind++) {
        school.world.single(HandleTaskCmd).deal();
        runUntil(isRunning);
        expect(school.world.single(RewardC).getReward().npcId).toBe(0);
        expect(school.world.single(RewardStateC).timer).toBe(TASK_LAST_TIME);
        school.world.single(RewardStateC).resetState();
    }
}, 30_000);
