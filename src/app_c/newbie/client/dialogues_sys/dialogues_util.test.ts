import { NpcType } from 'app_b/constant/npc_con';
import { ClassroomBindStoreC } from 'app_b/ecs/component/class_store_c';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import { CurrencyStoreC, NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { GuideTimeSys } from 'app_b/ecs/system/guide_show_sys';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { beginNewSchool } from 'app_b/scene/world_init';
import { pauseFrameTime } from 'app_b/utils/school_time_tool';
import { openSchool } from 'content/school/open';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { PauseSingle } from 'zu_common/scene/single/global';
import type { World } from 'zu_utils/util/ecs';
import { provide } from 'zu_utils/util/reach.fixture';
import * as runner from './dialogues_util';
import { recoveryMiddleEaxmNewbie, recoveryNewbie } from './recovery_newbie';

const { opened } = vi.hoisted(() => ({ opened: [] as [name: string, props?: Record<string, unknown>][] }));

vi.mock('app_a/util/open', () => {
    const open = (name: string, props?: Record<string, unknown>) => void opened.push([name, props]);
    return { popNew: open, popTip: open, open };
});
vi.mock('app_b/utils/school_scene_show_tool', () => {
    const look = () => {};
    return {
        followTarget: look,
        lookAtCharacter: look,
        moveToSecondOrgPre: look,
        moveToSecondPre: look,
        roomGuide: look,
    };
});

provide('app_c/newbie/client/dialogues_sys/dialogues_util', runner);

let world: World;
let guide: NewBieStepStorC;

/** Groups of lines that were opened since the last call. */
const talks = () => opened.splice(0).flatMap(([, props]) => (props?.Newbie ? [props.Newbie] : []));
const isStopped = () => world.single(PauseSingle).isPause;

beforeEach(async () => {
    ({ world } = await openSchool({ begin: beginNewSchool }));
    guide = world.single(NewBieStepStorC);
    runner.exts.newbieOver();
    opened.length = 0;
    vi.useFakeTimers();
});
afterEach(() => void vi.useRealTimers());

test('returns one line after the other, then runs the event of the last one', () => {
    runner.startDialog(100000);
    runner.dialoguesInit(1);
    const screen = { closePage: vi.fn() };
    expect(runner.getDaiMap(100000).tid).toBe(100000);
    expect(runner.action(undefined, screen)).toMatchObject({ tid: 100001 });
    runner.action();
    expect([runner.action(), guide.step, isStopped()]).toEqual(['over', 0, true]);
    vi.advanceTimersByTime(1000);
    expect([guide.step, talks()]).toEqual([1, [100000, 101000]]);
    expect(screen.closePage).toHaveBeenCalledOnce();
});

test('keeps a table loaded until a guide ends, and ends a missing group at once', () => {
    runner.dialoguesInit(9);
    expect([runner.getDaiMap(136000), runner.action()]).toEqual([{}, 'over']);
    runner.dialoguesInit(1);
    runner.dialoguesInit(3);
    // `onlyStartDialog` opens the screen without a kind of dialogue: the loaded table stays.
    runner.dialoguesInit();
    expect(runner.getDaiMap(136000).tid).toBe(136000);
    runner.dialoguesInit(1);
    runner.getDaiMap(159000);
    runner.nextNewbie();
    vi.runAllTimers();
    expect(runner.getDaiMap(159000)).toEqual({});
});

test('starts the dialogue about the first student when it arrives', () => {
    const system = new GuideTimeSys();
    world.registerSystem('guideTimeSys', system);
    guide.step = 5;
    const timeline = world.single(TimelineC);
    const at = (sec: number) => {
        timeline.updateTime(sec, 1, 1);
        return talks();
    };
    // The dialogue starts at second 228 or later.
    expect([227, 229].map(at)).toEqual([[], [105000]]);
    guide.libraryStep = 99;
    expect(at(228)).toEqual([]);
});

test('runs one guide at a time: the library waits for the exam, and the second morning for the first night', () => {
    world.registerSystem('guideTimeSys', new GuideTimeSys());
    const timeline = world.single(TimelineC);
    const at = (sec: number) => {
        timeline.updateTime(sec, 2, 1);
        return opened.splice(0).map(([name, props]) => props?.Newbie ?? name);
    };
    guide.step = 20;
    expect(at(210)).toEqual([]);
    guide.step = 21;
    expect([at(211), at(212)]).toEqual([['app_c-term_tips-term_tips'], []]);
    Object.assign(guide, { isNewbie: false, middleEaxmStep: 4 });
    expect(at(595)).toEqual([]);
    guide.middleEaxmStep = 99;
    expect(at(610)).toEqual([160000]);
});

test.each([
    { step: 2, sec: 220, says: [102000], becomes: 2 },
    { step: 6, sec: 228, says: [105000], becomes: 5 },
    { step: 5, sec: 228, says: [105000], becomes: 5 },
    { step: 5, sec: 226, says: [], becomes: 5 },
    // The guide asks again for what wasn't bought and for staff that wasn't hired.
    { step: 4, sec: 221, staff: [], says: [103000], becomes: 3 },
    { step: 16, sec: 290, unlocked: ['school01$can01'], staff: [NpcType.tea], says: [115000], becomes: 15 },
    { step: 8, sec: 240, says: [107000], becomes: 7 },
    { step: 8, sec: 240, unlocked: ['school01$cla01$cla01_desk01'], says: [108000], becomes: 8 },
    { step: 17, sec: 290, says: [116000], becomes: 16 },
    { step: 17, sec: 290, unlocked: ['school01$can01', 'school01$can01$can01_table01'], says: [118000], becomes: 17 },
    // The sponsor has paid already.
    { step: 21, sec: 300, says: [120000], becomes: 21 },
    { step: 23, sec: 260, says: [], becomes: 23 },
])(
    'after a restart at step $step, second $sec the guide says $says',
    ({ step, sec, unlocked = [], staff = [NpcType.tea, NpcType.che], says, becomes }) => {
        guide.step = step;
        for (const type of staff) world.single(NpcStoreC).npcNum.set(type, [1]);
        recoveryNewbie(guide, {} as never, sec, 1, unlocked);
        vi.advanceTimersByTime(1000);
        expect([talks(), guide.step]).toEqual([says, becomes]);
    },
);

test('the hour of income that the guide pays is not paid again after a restart', () => {
    guide.step = 9;
    const before = world.single(CurrencyStoreC).hasCurrency();
    recoveryNewbie(guide, {} as never, 260, 1, ['school01$cla01$cla01_waterdis']);
    expect([talks(), world.single(CurrencyStoreC).hasCurrency() - before]).toEqual([[109000], 0]);
});

test('lets the clock run after a restart while the guide waits for the sponsor', () => {
    guide.step = 20;
    pauseFrameTime(true);
    recoveryNewbie(guide, {} as never, 299, 1, ['school01$can01', 'school01$can01$can01_table01']);
    expect(isStopped()).toBe(false);
});

test.each([
    { clickParent: true, says: [138000] },
    { clickParent: false, says: [] },
])(
    'after a restart the parent comes again, unless they have a flyer (clickParent: $clickParent)',
    ({ clickParent, says }) => {
        Object.assign(guide, { isNewbie: false, middleEaxmStep: 99, flyAd: true, clickFlyAd: false, clickParent });
        recoveryNewbie(guide, {} as never, 300, 2, ['school01$can01']);
        vi.advanceTimersByTime(1000);
        expect(talks()).toEqual(says);
    },
);

test.each([
    { from: 0, says: [121000], becomes: 0 },
    // The teacher was never hired, or has the post already.
    { from: 7, says: [154000], becomes: 6 },
    { from: 7, posts: { Math: 2 }, says: [156000], becomes: 8 },
    { from: 8, says: [154000], becomes: 6 },
    { from: 8, posts: { Math: 2, Master: 1 }, says: [159000], becomes: 99 },
])('the exam guide continues from step $from with what is left to do', ({ from, posts, says, becomes }) => {
    Object.assign(guide, { isNewbie: false, middleEaxmStep: from });
    Object.assign(world.single(ClassroomBindStoreC).get('school01$cla01')!, posts);
    recoveryMiddleEaxmNewbie(guide);
    expect([talks(), guide.middleEaxmStep, isStopped()]).toEqual([says, becomes, true]);
});

test('a restart in the middle of the exam opens its screens again', () => {
    Object.assign(guide, { isNewbie: false, middleEaxmStep: 4 });
    recoveryMiddleEaxmNewbie(guide);
    expect(opened.map(([name]) => name)).toEqual([
        'app_c-middle_eaxm-client-school_report',
        'app_c-newbie-client-score-score',
    ]);
});
