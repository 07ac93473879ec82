import { notifyMsg } from 'app_a/util/notice';
import { popNew } from 'app_a/util/open';
import { LEAVESCHOOL, MORNING, TERM } from 'app_b/constant/school_con';
import { NpcAchievementC, NpcFreeDataC } from 'app_b/ecs/component/npc_fun_c';
import { GraduationCmdC } from 'app_b/ecs/component/school_cmd_c';
import { GlobalSchoolState, LoginMainEndCmdC } from 'app_b/ecs/component/school_fun_c';
import { GraduationShowC } from 'app_b/ecs/component/school_show_c';
import { CurrencyStoreC, NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { gradeOf, makeExamReport } from 'app_b/utils/exam_report';
import { pauseFrameTime } from 'app_b/utils/school_time_tool';
import { GraduationShowSys } from 'app_c/ecs/system/graduation_show_sys';
import { Office } from 'content/school/office';
import { type Device, openSchool, type School } from 'content/school/open';
import { openScreenStage } from 'tools/widgets/screens.fixture';
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { removeWidget } from 'zu_gui/widget/painter';
import type { Widget } from 'zu_gui/widget/widget';
import { Entity, type Multi, type World } from 'zu_utils/util/ecs';
import { closeReport, type SchoolReport } from './school_report';

vi.mock('app_a/util/open', () => ({ popNew: vi.fn(), popTip: vi.fn(), destory: vi.fn() }));
vi.mock('app_b/scene/manage/music_manage', () => ({ MUSICPATH: {}, MusicManage: { playSound() {} } }));
vi.mock('zu_gui/main', async (original) => ({
    ...(await original<object>()),
    close: (one: Widget) => removeWidget(one),
}));

const REPORT = 'app_c-middle_eaxm-client-school_report';
const PRIZE = 'app_c-graduation-client-reward-reward';

let stage: Awaited<ReturnType<typeof openScreenStage>>;
let world: World;
const open: Widget[] = [];

/** Gives each student of a class one mark from each list, in order. */
function giveMarks(room: string, chinese: number[], math: number[] = []) {
    const people = world.fetchComponent(Entity, NpcFreeDataC) as Multi<NpcFreeDataC>;
    let i = 0;
    for (const [id, marks] of (world.fetchComponent(Entity, NpcAchievementC) as Multi<NpcAchievementC>).iter()) {
        if (people.get(id)?.getFreeData('classRoom') !== room) continue;
        marks.setInfo('Chinese', chinese[i] ?? 0);
        marks.setInfo('Math', math[i] ?? 0);
        i++;
    }
}
function show<T extends Widget>(name: string, props?: object) {
    const screen = stage.show(name, props) as T;
    open.push(screen);
    return screen;
}
const guide = () => world.single(NewBieStepStorC);

beforeAll(async () => {
    stage = await openScreenStage(REPORT, PRIZE);
});

beforeEach(async () => {
    ({ world } = await openSchool());
    vi.resetAllMocks();
});

afterEach(() => {
    for (const screen of open.splice(0)) removeWidget(screen);
});

test('grades begin at their mark', () => {
    expect([130, 129.99, 100, 99.99, 80, 79.99, 60, 59.99, 0].map(gradeOf).join('')).toBe('saabbccdd');
});

test('averages of each class, sums of the school', () => {
    giveMarks('school01$cla01', [70, 71, 71, 70, 71, 71, 70, 71], [80, 81, 80, 81, 80, 81, 80, 81]);
    const people = [...(world.fetchComponent(Entity, NpcFreeDataC) as Multi<NpcFreeDataC>).iter().values()];
    people.find((one) => one.getFreeData('classRoom') === 'school01$cla02')!.setFreeData('enrolment', '0');
    const { trs, chinese, math } = makeExamReport(world);
    expect(trs).toHaveLength(6);
    expect(trs[1].stu_num).toBe(7);
    expect(trs[0]).toMatchObject({ class_name: '1班', stu_num: 8, chinese: 70.63, chinese_level: 'c', math: 80.5 });
    expect(trs[5]).toMatchObject({ stu_num: 0, chinese: 0, math: 0, math_level: 'd' });
    expect([chinese, math]).toEqual([565, 644]);
});

test('the prize page opens after the report, and pays what it shows', () => {
    giveMarks('school01$cla01', Array(8).fill(450), Array(8).fill(456.25));
    world.single(GraduationShowC).state = true;
    const { trs } = show<SchoolReport>(REPORT).props;
    expect(trs[0]).toMatchObject({ chinese: 450, math: 456.25 });
    closeReport();
    closeReport();
    expect(vi.mocked(popNew).mock.calls).toContainEqual([PRIZE, { money: 725 }]);
    const before = world.single(CurrencyStoreC).hasCurrency();
    const prize = show<Widget>(PRIZE, { money: 725 });
    expect(stage.texts(prize)).toEqual(expect.arrayContaining(['+725.00', '72']));
    stage.tap(prize, '领取');
    stage.tap(prize, '领取');
    expect(world.single(CurrencyStoreC).hasCurrency()).toBe(before + 72);
    expect(world.single(GraduationShowC).state).toBe(false);
});

test.each([
    ['', false],
    [', even if a room under construction has kept the school from being saved', true],
])('a final exam has one report and pays one prize, whenever the page is reloaded%s', async (_, isBuilding) => {
    vi.mocked(popNew).mockImplementation(((name: string) => show(name)) as never);
    const prizes: number[] = [];
    const begin = async (save: Device) => {
        const school = await openSchool({ save, isWatched: isBuilding });
        ({ world } = school);
        world.registerSystem('graduationShowSys', new GraduationShowSys());
        world.fetchData(GraduationCmdC).addModifyListener(() => prizes.push(world.single(GraduationCmdC).money));
        prizes.length = 0;
        world.single(LoginMainEndCmdC).state = true;
        return school;
    };
    const runTo = ({ run }: School, day: number, sec: number) => {
        const { schoolTimeInfo: now } = world.single(TimelineC);
        while (now.day !== day || now.sec < sec) run(60);
    };
    const school = await begin(new Map());
    runTo(school, TERM, LEAVESCHOOL - 10);
    if (isBuilding) {
        const office = new Office(world);
        office.acceptGift(100_000);
        office.buildRoom('school01$cla06');
    }
    const stops: Device[] = [];
    for (const [day, sec] of [
        [TERM, LEAVESCHOOL - 5],
        [TERM, LEAVESCHOOL + 5],
        [1, 5],
        [1, MORNING + 5],
    ] as const) {
        runTo(school, day, sec);
        // Writes the log.
        pauseFrameTime(true);
        pauseFrameTime(false);
        await new Promise((resolve) => setTimeout(resolve));
        stops.push(new Map(school.save));
    }
    for (const [i, save] of stops.entries()) {
        runTo(await begin(save), 1, MORNING + 10);
        const { isMid, chinese, math } = (open.at(-1) as SchoolReport).props;
        expect([isMid, chinese > 7000, math > 4000]).toEqual([false, true, true]);
        expect(prizes).toEqual(i < 3 ? [(chinese + math) / 10] : []);
    }
});

test('pays a prize the next morning that wasn’t taken, once, whether the report was read or not', () => {
    world.registerSystem('graduationShowSys', new GraduationShowSys());
    giveMarks('school01$cla01', Array(8).fill(450), Array(8).fill(456.25));
    const money = () => world.single(CurrencyStoreC).hasCurrency();
    const { schoolTimeInfo } = world.single(TimelineC);
    const before = money();
    for (const [i, [name, props]] of [[REPORT] as const, [PRIZE, { money: 725 }] as const].entries()) {
        world.single(GraduationShowC).state = true;
        const page = show<Widget & { ok?: () => void }>(name, props);
        page.ok = () => removeWidget(page);
        world.single(TimelineC).updateTime(195, schoolTimeInfo.day, schoolTimeInfo.ter);
        expect([money() - before, page.isGone]).toEqual([72 * (i + 1), true]);
    }
});

test.each([
    [REPORT, undefined],
    [PRIZE, { money: 725 }],
])('pays the prize if "%s" is closed without a tap on its button', (name, props) => {
    giveMarks('school01$cla01', Array(8).fill(450), Array(8).fill(456.25));
    const before = world.single(CurrencyStoreC).hasCurrency();
    removeWidget(show(name, props));
    expect(world.single(CurrencyStoreC).hasCurrency()).toBe(before + 72);
});

test('opens the report again after a restart if its prize was not taken', async () => {
    const save = new Map();
    const restart = async () => {
        const school = await openSchool({ save });
        ({ world } = school);
        world.registerSystem('graduationShowSys', new GraduationShowSys());
        vi.mocked(popNew).mockClear();
        world.single(LoginMainEndCmdC).state = true;
        return { ...school, reports: vi.mocked(popNew).mock.calls.filter(([name]) => name === REPORT).length };
    };
    const { run, reports } = await restart();
    world.single(GraduationShowC).state = true;
    world.single(GlobalSchoolState).set('night');
    run(3);
    await new Promise((resolve) => setTimeout(resolve));
    expect([reports, (await restart()).reports]).toEqual([0, 1]);
    const before = world.single(CurrencyStoreC).hasCurrency();
    world.single(GraduationCmdC).changeState(725);
    pauseFrameTime(true);
    await new Promise((resolve) => setTimeout(resolve));
    expect((await restart()).reports).toBe(0);
    expect(world.single(CurrencyStoreC).hasCurrency()).toBe(before + 72);
});

test('the first exam pays what it promises, once, whenever the page is reloaded, and the report stays open', async () => {
    const save: Device = new Map();
    ({ world } = await openSchool({ save }));
    // A write of this flag can close the report or open another one.
    const closes = vi.fn();
    world.fetchData(GraduationShowC).addModifyListener(closes);
    const money = () => world.single(CurrencyStoreC).hasCurrency();
    const before = money();
    const stops: Device[] = [];
    const set = save.set.bind(save);
    save.set = (key, value) => {
        stops.push(new Map(set(key, value)));
        return save;
    };
    const writeLog = async () => {
        pauseFrameTime(false);
        pauseFrameTime(true);
        await new Promise((resolve) => setTimeout(resolve));
    };
    guide().middleEaxmStep = 5;
    guide().step++;
    await writeLog();
    const report = show<SchoolReport>(REPORT);
    notifyMsg('showMath', 2);
    report.tapColumn();
    report.tapColumn();
    await writeLog();
    expect(closes).not.toHaveBeenCalled();
    const paid: boolean[] = [];
    for (const stop of stops) {
        ({ world } = await openSchool({ save: stop }));
        const { middleEaxmStep } = guide();
        paid.push(middleEaxmStep === 6);
        expect([money() - before, middleEaxmStep]).toEqual(middleEaxmStep === 6 ? [1200, 6] : [0, 5]);
    }
    expect(new Set(paid)).toEqual(new Set([false, true]));
    show<SchoolReport>(REPORT).closePage();
    expect(money() - before).toBe(1200);
});

test('during the guide shows a sample class, and stays open until the guide closes it', () => {
    guide().middleEaxmStep = 5;
    const report = show<SchoolReport>(REPORT);
    expect(report.props.trs[0]).toMatchObject({ stu_num: 8, chinese: 74.4 });
    expect(report.props.chinese).toBe(74.4);
    notifyMsg('showMath', 2);
    report.closeByTap();
    expect(report.props.showGrade).toBe(2);
    notifyMsg('closeShowMask');
    expect(report.props.showGrade).toBe(0);
    report.closeByTap();
    notifyMsg('showMath', 1);
    expect(report.props.showGrade).toBe(1);
    report.closePage();
    expect(popNew).not.toHaveBeenCalledWith(PRIZE, expect.anything());
    notifyMsg('showMath', 2);
    expect(report.props.showGrade).toBe(1);
});

test('ignores a tap right after the report has opened, which was meant for the screen below', () => {
    vi.useFakeTimers();
    const report = show<SchoolReport>(REPORT);
    report.closeByTap();
    expect(popNew).not.toHaveBeenCalledWith(PRIZE, expect.anything());
    vi.advanceTimersByTime(1000);
    report.closeByTap();
    vi.useRealTimers();
    expect(popNew).toHaveBeenCalledWith(PRIZE, expect.anything());
});
