import { NpcTotalMoodC } from 'app_b/ecs/component/npc_cmd_c';
import { BehaviorState, NpcFreeDataC, NpcInteractC } from 'app_b/ecs/component/npc_fun_c';
import { EffectPlayCmdC } from 'app_b/ecs/component/scene_fun_c';
import { MsgCmdC, NpcInteractPickCmdC } from 'app_b/ecs/component/school_fun_c';
import { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { RandomC } from 'app_b/scene/component/school_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { openSchool, type School } from 'content/school/open';
import { prepareSchool } from 'content/school/prepared';
import { beforeEach, expect, test, vi } from 'vitest';
import { Entity } from 'zu_utils/util/ecs';
import type { NpcEventSys } from './npc_event_sys';

const SECOND = 62.5;

let school: School;
const get = <T extends object>(Single: new () => T): T => school.world.fetchData(Single).data as T;
const events = () => school.world.fetchSys('npcEventSys') as unknown as NpcEventSys;
const stateOf = (eid: number) => school.world.fetchData(Entity, BehaviorState).get(eid)?.get();
const time = () => get(TimelineC).schoolTimeInfo;

/** Lets the school live until something has befallen somebody. */
function awaitEvent(until: number): number | undefined {
    while (time().sec < until && events().findEventNpc().length === 0) school.run(SECOND);
    return events().findEventNpc()[0];
}

beforeEach(async () => {
    school = await openSchool();
    // Whatever can happen happens.
    vi.spyOn(get(RandomC).luck, 'nextInt').mockImplementation((least) => least);
});

test('a runaway who is caught has to think about it', () => {
    const runaway = awaitEvent(380)!;
    expect(stateOf(runaway)).toBe('play_truant');
    expect(get(MsgCmdC).getmsg()).toEqual({ msgIndex: 2, id: runaway });
    school.run(2 * SECOND);
    get(NpcInteractPickCmdC).pickEid(runaway);
    expect(stateOf(runaway)).toBe('go_blackroom');
    expect(get(EffectPlayCmdC).appointInfo).toMatchObject({ entryId: runaway, key: 'eff_dianji_jingkong' });
    const interaction = school.world.fetchData(Entity, NpcInteractC).get(runaway);
    expect([events().findEventNpc(), interaction?.getWait()]).toEqual([[], null]);
}, 30_000);

test('a runaway whom nobody stops is gone for the day', () => {
    const runaway = awaitEvent(380)!;
    for (let i = 0; i < 60 && stateOf(runaway) === 'play_truant'; i++) school.run(SECOND);
    expect(stateOf(runaway)).toBe('go_special_leave');
    expect(school.world.fetchData(Entity, NpcFreeDataC).get(runaway)?.getSpecialState('isTruancy')).toBe(true);
}, 30_000);

test('who gets hurt at play plays on after a while, and then it can happen to others', () => {
    while (time().sec < 495) school.run(SECOND);
    const hurt = awaitEvent(540)!;
    expect(stateOf(hurt)).toBe('cou_injured');
    school.run(13 * SECOND);
    expect(stateOf(hurt)).not.toBe('cou_injured');
    expect(events().findEventNpc()).not.toContain(hurt);
}, 30_000);

test.each([
    [100, 4999, true],
    [100, 5000, false],
    [0, 34_999, true],
    [0, 35_000, false],
])(
    'with a mood of %i a draw of %i lets somebody run away: %s',
    (mood, draw, happens) => {
        while (time().sec < 260) school.run(SECOND);
        vi.spyOn(get(NpcTotalMoodC), 'info', 'get').mockReturnValue(mood);
        vi.mocked(get(RandomC).luck.nextInt).mockImplementation((least, most) => (most === 100_000 ? draw : least));
        const timeline = get(TimelineC);
        while (time().sec < 370 && events().findEventNpc().length === 0) timeline.updateTime(time().sec + 1, 0, 0);
        expect(events().findEventNpc()).toHaveLength(happens ? 1 : 0);
    },
    30_000,
);

test('nothing happens before the last guide is over', async () => {
    school = await openSchool({
        begin(world) {
            prepareSchool(world);
            world.fetchData(NewBieStepStorC).data.libraryStep = 98;
        },
    });
    vi.spyOn(get(RandomC).luck, 'nextInt').mockReturnValue(0);
    expect(awaitEvent(380)).toBeUndefined();
}, 30_000);
