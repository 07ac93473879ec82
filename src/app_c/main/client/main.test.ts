import { notifyMsg } from 'app_a/util/notice';
import { SkippingNightCmdC } from 'app_b/ecs/component/school_fun_c';
import { DoubleProfitBuffC, NewBieStepStorC, TaskStoreC } from 'app_b/ecs/component/school_store_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { openSchool } from 'content/school/open';
import { openScreenStage } from 'tools/widgets/screens.fixture';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Element, TextElement } from 'zu_gui/engine/element';
import { removeWidget } from 'zu_gui/widget/painter';
import { getRealNode } from 'zu_gui/widget/real_node';
import type { World } from 'zu_utils/util/ecs';
import type { Main } from './main';

const opened: [screen: string, props?: unknown][] = [];
const note = (screen: string, props?: unknown) => void opened.push([screen, props]);
vi.mock('app_a/util/open', () => ({ popNew: note, popTip: note, open: note }));
const playSound = vi.hoisted(() => vi.fn());
vi.mock('app_b/scene/manage/music_manage', () => ({ MUSICPATH: { BUTTON: 'click' }, MusicManage: { playSound } }));
vi.mock('app_b/scene/manage/effect_scene_manage', () => ({ EffectSceneModelManage: { clockbeat() {} } }));

const HUD = 'app_c-main-client-main';
const TIP = 'app_a-widget-tips-tips';
const STAFF = 'app_c-recruit-client-recruit_details-recruit_details';
const APPOINT = 'app_c-appoint-client-appoint_page-appoint_page';
const NIGHT = 'app_c-dialog_box-night_tips-night_tips';
const TALK = 'app_c-newbie-client-newbie_story-newbie_story';
const OFFER = 'app_c-dialog_box-dialog_box';

const { show, texts, press, tap } = await openScreenStage(HUD);

let world: World;
const guide = () => world.single(NewBieStepStorC);
let hud: Main;
const openHud = () => {
    hud = show(HUD) as Main;
};

const childrenOf = (element: Element) => {
    const children: Element[] = [];
    for (let child = element.firstChild; child; child = child.nextSibling) children.push(child);
    return children;
};
const readText = (element: Element): string =>
    element.tag === 'span' ? String((element as TextElement).nodeValue) : childrenOf(element).map(readText).join('');

/** Empties `opened`, and returns the names of its screens. */
const news = () => opened.splice(0).map(([screen]) => screen);

beforeEach(async () => {
    ({ world } = await openSchool());
    opened.length = 0;
});

afterEach(() => removeWidget(hud));

test('shows the state of the school and opens the other screens', () => {
    openHud();
    expect(texts(hud)).toEqual(expect.arrayContaining(['4200', '40/40', '06:36', '16']));
    for (const [place, screen] of [
        ['员工', STAFF],
        ['任命', APPOINT],
        ['图书馆', 'app_c-library-client-library'],
        ['卡牌', 'app_c-card-client-card-card'],
        ['数据', 'app_c-statistics-statistics'],
    ]) {
        press(hud, place);
        expect(playSound.mock.calls.splice(0), place).toEqual([['click']]);
        tap(hud, place);
        expect(news()).toEqual([screen]);
    }
});

/**
 * Returns, for each button with this text, its index in the row and the row's length. Rows are centred, so both decide
 * where the button is.
 */
const placesOf = (text: string, element = getRealNode(hud.tree)!): [position: number, length: number][] => {
    const children = childrenOf(element);
    const position = children.length < 5 ? -1 : children.findIndex((child) => readText(child) === text);
    return position < 0 ? children.flatMap((child) => placesOf(text, child)) : [[position, children.length]];
};

test.each([
    ['员工', 'toGetFin'],
    ['任命', 'toApoTea'],
    ['图书馆', undefined],
] as const)('a guide shows its copy of the button "%s" right above it', (text, hint) => {
    openHud();
    const [place] = placesOf(text);
    if (hint) notifyMsg('showTips', hint);
    else hud.change({ libsIconAnim: true });
    expect(placesOf(text)).toEqual([place, place]);
});

test('keeps staff and posts locked until the exam guide has begun, and says so', () => {
    guide().middleEaxmStep = 0;
    openHud();
    tap(hud, '任命');
    expect(opened.splice(0)).toEqual([['app_a-widget-tips-tips', { text: '第二学期期中考试结束后，开放此功能！' }]]);
});

test('during the first guide accepts only the tap that it asks for, and only once', () => {
    Object.assign(guide(), { isNewbie: true, step: 11, cannotClickGetNpc: true });
    openHud();
    expect(texts(hud)).not.toContain('11:30');
    notifyMsg('showTips', 'showTime');
    expect(texts(hud)).toContain('11:30');
    hud.showSche();

    hud.bottomBtnClick(1);
    expect(news()).toEqual([]);
    guide().cannotClickGetNpc = false;
    notifyMsg('showTips', 'toGetFin');
    expect(texts(hud).filter((text) => text === '员工')).toHaveLength(2);
    hud.bottomBtnClick(1);
    hud.bottomBtnClick(1);
    expect(opened.splice(0)).toEqual([[STAFF, { npcType: 6 }]]);
    expect(texts(hud).filter((text) => text === '员工')).toHaveLength(1);
    guide().cannotClickGetNpc = false;
    hud.bottomBtnClick(1);
    expect(news()).toEqual([]);
    // Only the last notice counts.
    notifyMsg('showTips', 'toApoTea');
    notifyMsg('showTips', 'toGetTeacher');
    hud.bottomBtnClick(0);
    hud.bottomBtnClick(1);
    expect(opened.splice(0)).toEqual([[STAFF, { npcType: 3 }]]);
});

test('offers flyers while the school is open, and to skip the night afterwards', () => {
    openHud();
    const clock = world.single(TimelineC).schoolTimeInfo;
    const answers = [199, 200, 645, 646].map((sec) => {
        clock.sec = sec;
        hud.watchFlyersAD();
        return news()[0];
    });
    // The night can't be skipped in the morning, nor while it is being skipped.
    expect(answers).toEqual([TIP, OFFER, OFFER, NIGHT]);
    world.single(SkippingNightCmdC).skip(true);
    hud.watchFlyersAD();
    expect(news()).toEqual([TIP]);

    clock.sec = 300;
    guide().flyAd = false;
    const { step } = guide();
    hud.watchFlyersAD();
    hud.watchFlyersAD();
    expect([guide().flyAd, guide().step - step, news()]).toEqual([true, 1, [TALK, OFFER, OFFER]]);
});

test('opens nothing else during a guide, and no offer while one is running', () => {
    openHud();
    const tapAll = () => {
        hud.rightBtnClick(0);
        hud.openStrategy();
        hud.checkTask();
        hud.watchAD();
        return news();
    };
    guide().libraryStep = 2;
    expect(tapAll()).toEqual([]);
    hud.openLibs();
    expect([guide().libraryStep, news()]).toEqual([2, []]);
    hud.change({ libsIconAnim: true });
    hud.openLibs();
    hud.openLibs();
    expect([guide().libraryStep, news()]).toEqual([3, ['app_c-library-client-library']]);
    guide().libraryStep = 99;
    world.single(DoubleProfitBuffC).lastTime = 20;
    hud.watchAD();
    expect(news()).toEqual([]);
});

test('two quick taps open the tasks once, and after the last task there is nothing to open', () => {
    openHud();
    hud.checkTask();
    hud.checkTask();
    expect(opened.splice(0)).toEqual([['app_c-task-client-task', { newbieTip: false }]]);
    removeWidget(hud);
    openHud();
    world.single(TaskStoreC).setNextTask(0);
    hud.checkTask();
    expect(opened).toEqual([]);
});
