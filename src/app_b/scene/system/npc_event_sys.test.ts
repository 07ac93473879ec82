import { NpcTotalMoodC } from 'app_b/ecs/component/npc_cmd_c';
import { BehaviorState, NpcEventC, NpcFreeDataC, NpcInteractC } from 'app_b/ecs/component/npc_fun_c';
import { EffectPlayCmdC } from 'app_b/ecs/component/scene_fun_c';
import { MsgCmdC, NpcInteractPickCmdC } from 'app_b/ecs/component/school_fun_c';
import { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { StudentCompleteNode } from 'app_b/scene/behavior_temp/student_node';
import { RandomC } from 'app_b/scene/component/school_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { globalBtLibList } from 'app_b/tempdata/bt_data';
import { openSchool, type School } from 'content/school/open';
import { prepareSchool } from 'content/school/prepared';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { BehaviorC, BehaviorTree } from 'zu_common/scene/component/behavior';
import { LocIndexC, PreferbEntytyIndex } from 'zu_common/scene/component/scene_c';
import { BehaviorLib } from 'zu_common/scene/single/global';
import { Entity } from 'zu_utils/util/ecs';
import type { NpcEventSys } from './npc_event_sys';

const SECOND = 62.5;

let school: School;
const events = () => school.world.fetchSys('npcEventSys') as unknown as NpcEventSys;
const stateOf = (eid: number) => school.world.fetchData(Entity, BehaviorState).get(eid)?.get();
const time = () => school.world.single(TimelineC).schoolTimeInfo;

/** Runs the school until an event starts, or until this second of the day. Returns the event's student, if any. */
function awaitEvent(until: number): number | undefined {
    while (time().sec < until && events().findEventNpc().length === 0) school.run(SECOND);
    return events().findEventNpc()[0];
}

beforeEach(async () => {
    school = await openSchool();
    // Every event that is possible starts.
    vi.spyOn(school.world.single(RandomC).luck, 'nextInt').mockImplementation((min) => min);
});

test('a truant who is caught goes to the Thinking room', () => {
    const runaway = awaitEvent(380)!;
    expect(stateOf(runaway)).toBe('play_truant');
    expect(school.world.single(MsgCmdC).getmsg()).toEqual({ msgIndex: 2, id: runaway });
    school.run(2 * SECOND);
    school.world.single(NpcInteractPickCmdC).pickEid(runaway);
    expect(stateOf(runaway)).toBe('go_blackroom');
    expect(school.world.single(EffectPlayCmdC).appointInfo).toMatchObject({
        entryId: runaway,
        key: 'eff_dianji_jingkong',
    });
    const interaction = school.world.fetchData(Entity, NpcInteractC).get(runaway);
    expect([events().findEventNpc(), interaction?.getWait()]).toEqual([[], null]);
}, 30_000);

test('a truant who isn’t caught is away for the day', () => {
    const runaway = awaitEvent(380)!;
    for (let i = 0; i < 60 && stateOf(runaway) === 'play_truant'; i++) school.run(SECOND);
    expect(stateOf(runaway)).toBe('go_special_leave');
    expect(school.world.fetchData(Entity, NpcFreeDataC).get(runaway)?.getSpecialState('isTruancy')).toBe(true);
}, 30_000);

test('a student who gets hurt at play recovers after a while', () => {
    while (time().sec < 495) school.run(SECOND);
    const hurt = awaitEvent(540)!;
    expect(stateOf(hurt)).toBe('cou_injured');
    school.run(13 * SECOND);
    expect(stateOf(hurt)).not.toBe('cou_injured');
    expect(events().findEventNpc()).not.toContain(hurt);
}, 30_000);

test.each([
    [100, 24_999, true],
    [100, 25_000, false],
    [0, 94_999, true],
    [0, 95_000, false],
])(
    'with a mood of %i and a random number of %i a student runs away: %s',
    (mood, draw, happens) => {
        while (time().sec < 260) school.run(SECOND);
        vi.spyOn(school.world.single(NpcTotalMoodC), 'info', 'get').mockReturnValue(mood);
        vi.mocked(school.world.single(RandomC).luck.nextInt).mockImplementation((min, max) =>
            max === 100_000 ? draw : min,
        );
        const timeline = school.world.single(TimelineC);
        while (time().sec < 370 && events().findEventNpc().length === 0) timeline.updateTime(time().sec + 1, 0, 0);
        expect(events().findEventNpc()).toHaveLength(happens ? 1 : 0);
    },
    30_000,
);

test('no events start before the last guide is over', async () => {
    school = await openSchool({
        begin(world) {
            prepareSchool(world);
            world.single(NewBieStepStorC).libraryStep = 98;
        },
    });
    vi.spyOn(school.world.single(RandomC).luck, 'nextInt').mockReturnValue(0);
    expect(awaitEvent(380)).toBeUndefined();
}, 30_000);

/** Gives students the behaviour for love, which isn't part of the game's behaviour trees. */
async function teachLove(students: number[]) {
    const { goPuppyLove, groupEventTime } = StudentCompleteNode;
    const { student } = globalBtLibList[0];
    const child = student.child!;
    const children = [goPuppyLove(), groupEventTime(), ...child.children!.slice(0, -1)];
    const lover = new BehaviorTree();
    await lover.init(null, null, { ...student, child: { ...child, children } });
    school.world.single(BehaviorLib).map.set('lover', lover);
    for (const eid of students) school.world.fetchData(Entity, BehaviorC).get(eid)!.value = 'lover';
    school.run(SECOND);
}

describe('two students in love', () => {
    let pair: number[];
    const states = () => pair.map(stateOf);
    const runUntil = (isReached: () => boolean) => {
        for (let i = 0; i < 60 && !isReached(); i++) school.run(SECOND);
    };

    beforeEach(async () => {
        while (time().sec < 230) school.run(SECOND);
        pair = events().choosePair('puppy_love');
        await teachLove(pair);
        events().enterPair('puppy_love', pair, events().chooseMeetingPlace('puppy_love'));
        // Prevents other events.
        vi.mocked(school.world.single(RandomC).luck.nextInt).mockImplementation((_, max) => max);
    });

    test('meet, stay together for a while and go back to class', () => {
        const data = school.world.fetchData(Entity, NpcFreeDataC);
        expect(pair.map((eid) => data.get(eid)?.getFreeData('gender'))).toEqual(['man', 'woman']);
        runUntil(() => states().includes('group_event_time'));
        const places = pair.map((eid) => school.world.fetchData(Entity, LocIndexC).get(eid)!.value);
        expect(places).toEqual(pair.map((eid) => data.get(eid)?.getBehaviorData('currentPoint')));
        expect([states(), places[1] - places[0]]).toEqual([['group_event_time', 'group_event_time'], 4]);
        runUntil(() => events().findEventNpc().length === 0);
        expect(states()).toEqual(['go_classroom', 'go_classroom']);
    }, 30_000);

    test('keep waiting when a bell has called the other one away', () => {
        const [boy, girl] = pair;
        school.world.fetchData(Entity, BehaviorState).get(boy)!.set('go_classroom');
        school.run(30 * SECOND);
        expect([events().findEventNpc(), stateOf(girl)]).toEqual([[girl], 'puppy_love']);
    }, 30_000);
});

test('a student who is in love alone goes back to class after a tap', async () => {
    const [student] = events().choosePair('puppy_love');
    await teachLove([student]);
    const states = school.world.fetchData(Entity, BehaviorState);
    vi.spyOn(school.world.single(PreferbEntytyIndex), 'getEntryByUname').mockReturnValue(student);
    events().manualTruancy(states, school.world.fetchData(Entity, NpcEventC), 'puppy_love');
    school.world.single(NpcInteractPickCmdC).pickEid(student);
    expect(stateOf(student)).toBe('go_classroom');
}, 30_000);

test('nobody is chosen to fight, but there is a place for it', () => {
    expect([events().choosePair('go_fight'), events().chooseMeetingPlace('go_fight').length]).toEqual([[], 2]);
}, 30_000);
