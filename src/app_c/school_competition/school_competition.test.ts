import { popNew, popTip } from 'app_a/util/open';
import { NpcType } from 'app_b/constant/npc_con';
import { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { PageManage } from 'app_b/widget/utils/page_manage';
import { type Staff, staffOfType } from 'app_c/recruit/staff';
import { openSchool } from 'content/school/open';
import { openScreenStage } from 'tools/widgets/screens.fixture';
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { removeWidget } from 'zu_gui/widget/painter';
import type { Widget } from 'zu_gui/widget/widget';
import type { World } from 'zu_utils/util/ecs';
import { type TeacherCard, teachersOf } from './teachers';

vi.mock('app_a/util/open', () => ({ popNew: vi.fn(), popTip: vi.fn() }));
vi.mock('app_b/scene/manage/music_manage', () => ({ MUSICPATH: {}, MusicManage: { playSound() {} } }));

const at = (name: string) => `app_c-school_competition-client-${name}`;
const LEVELS = at('school_competition');
const STAGES = at('choose_stage-choose_stage');
const TEAM = at('choose_battletea-choose_battletea');
const PICKER = at('choose_battletea_detail-choose_battletea_detail');
const BATTLE = at('competition_sence-competition_sence');
const STUDY = 'app_c-outside_study-client-outside_study';
const DETAILS = 'app_c-teacher_details-client-teacher_details';
const STRIKE = 'app_c-stop_class-stop_class';
const STAFF = 'app_c-recruit-client-recruit_details-recruit_details';

let stage: Awaited<ReturnType<typeof openScreenStage>>;
let world: World;
let teachers: TeacherCard[];
const open = new Set<Widget>();

/** Opens a screen. The screens that are already open stay below it, as in the game. */
function show(name: string, props?: unknown) {
    const screen = stage.show(name, props) as Widget;
    open.add(screen);
    screen.ok = () => {
        open.delete(screen);
        removeWidget(screen);
    };
    return screen;
}
const isOpen = (screen: Widget) => open.has(screen);
const lastOpened = () => vi.mocked(popNew).mock.lastCall as [string, { teaInfo: TeacherCard[] }];
const lastTip = () => vi.mocked(popTip).mock.lastCall?.[1];
const namesIn = (screen: Widget) => stage.texts(screen).filter((text) => teachers.some(({ name }) => name === text));

beforeAll(async () => {
    stage = await openScreenStage(LEVELS, STAGES, TEAM, PICKER, STUDY, DETAILS, STRIKE);
});

beforeEach(async () => {
    ({ world } = await openSchool());
    teachers = teachersOf(world);
    vi.clearAllMocks();
});

afterEach(() => {
    for (const screen of open) screen.ok?.();
});

test('a player chooses a level and a stage, changes the team and goes into battle', () => {
    const levels = show(LEVELS);
    stage.tap(levels, '战报');
    expect(stage.texts(levels)).toEqual(expect.arrayContaining(['新手竞赛——萝卜小学', '林诗诗', '欧阳小月...']));
    stage.tap(levels, '选择竞赛等级');
    stage.tap(levels, '未解锁');
    expect(popNew).not.toHaveBeenCalled();
    stage.tap(levels, '去竞赛');
    expect(isOpen(levels)).toBe(false);
    expect(lastOpened()).toEqual([STAGES, { comName: '新手' }]);

    const stages = show(...lastOpened());
    expect(stage.texts(stages)).toEqual(expect.arrayContaining(['(新手)选择竞赛关卡', 'lv:13', '萝卜小学9']));
    stage.tap(stages, '挑战');

    const team = show(lastOpened()[0]);
    const [first, second, third, fourth] = teachers.map(({ name }) => name);
    expect(namesIn(team)).toEqual([first, second, third]);
    stage.tap(team, '移出');
    expect(namesIn(team)).toEqual([second, third]);
    (team as Widget & { addTea(slot: number): void }).addTea(0);
    const free = lastOpened()[1].teaInfo.map(({ name }) => name);
    expect(free).toEqual(teachers.map(({ name }) => name).filter((name) => name !== second && name !== third));

    const picker = show(...lastOpened());
    stage.tap(picker, '确认');
    expect(lastTip()).toEqual({ text: '请选择一名老师' });
    stage.tap(picker, fourth);
    expect(stage.texts(picker)).toContain('技能');
    stage.tap(picker, fourth);
    expect(stage.texts(picker)).not.toContain('技能');
    stage.tap(picker, fourth);
    stage.tap(picker, '确认');
    expect(isOpen(picker)).toBe(false);
    expect(namesIn(team)).toEqual([fourth, second, third]);

    stage.tap(team, '自动配置');
    expect(namesIn(team)).toEqual([first, second, third]);
    for (let i = 0; i < 3; i++) stage.tap(team, '移出');
    stage.tap(team, '确认出战');
    expect(lastTip()).toEqual({ text: '至少上阵一名老师' });
    stage.tap(team, '自动配置');
    stage.tap(team, '确认出战');
    expect(lastOpened()[0]).toBe(BATTLE);
    expect([stages, team].map(isOpen)).toEqual([false, false]);
});

test('the library guide keeps pages open, but a battle still closes the choice of its stage', () => {
    const [stages, team] = [show(STAGES, { comName: '校级' }), show(TEAM)];
    world.single(NewBieStepStorC).libraryStep = 5;
    (stages as Widget & { closePage(): void }).closePage();
    expect(isOpen(stages)).toBe(true);
    stage.tap(team, '确认出战');
    expect([stages, team].map(isOpen)).toEqual([false, true]);
});

test('three teachers at most go to another school', () => {
    const study = show(STUDY) as Widget & { selectTea(index: number): void };
    const choose = (...places: number[]) => {
        for (const place of places) study.selectTea(place);
        return stage.texts(study).find((text) => text.endsWith('/3'));
    };
    expect(choose(0, 1, 4)).toBe('3/3');
    expect(popTip).not.toHaveBeenCalled();
    expect(choose(2)).toBe('3/3');
    expect(lastTip()).toEqual({ text: '最多选择三名老师外出学习' });
    expect(choose(1)).toBe('2/3');
    expect(choose(2)).toBe('3/3');
});

test('the details of a teacher show the next level, and lead to the other teachers', () => {
    const [master, other] = staffOfType(world, NpcType.tea) as Staff[];
    const page = show(DETAILS, { currNpc: { ...master, know: 10, knowAdd: 2.5, admin: 9, adminAdd: 3 } });
    const seen = ['1班·班主任 语文', '知识：10', '知识：12.5', '管理：12.0'];
    expect(stage.texts(page)).toEqual(expect.arrayContaining(seen));
    (page as Widget & { turn(step: number): void }).turn(1);
    expect(stage.texts(page)).toContain(other.name);
});

test('the notice of a strike blocks taps on the school until it is closed', () => {
    vi.useFakeTimers();
    const notice = show(STRIKE, { iconIdx: '09' });
    expect(PageManage.judgeBlock()).toBe(true);
    stage.tap(notice, '前往招聘');
    expect(lastOpened()).toEqual([STAFF, { npcType: NpcType.tea }]);
    notice.ok?.();
    expect(PageManage.judgeBlock()).toBe(false);
    vi.useRealTimers();
});
