import type { NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import type { Page } from 'playwright-core';

export type Point = [x: number, y: number];

interface Widget {
    name: string;
    children: Widget[];
    tree?: { realNode?: Element };
}

type Steps = 'step' | 'isNewbie' | 'middleEaxmStep' | 'libraryStep' | 'poupedQues' | 'clickFlyAd' | 'clickParent';

/** What a player sees in the window, and details of the school's state. */
export interface Sight {
    /** Point to tap next: the button that closes a message, the guide's finger, or its marker in the school. */
    asks?: Point;
    /** Points where a tap may close the open page. */
    ways: Point[];
    isTalking: boolean;
    /** Place to tap for the secretary's next line. */
    speech: Point;
    flyers?: Point;
    /** Texts within the window, with their centres. */
    words: { text: string; at: Point }[];
    /** The screens that are open. */
    screens: string[];
    guide: Pick<NewBieStepStorC, Steps>;
    day: number;
    sec: number;
    money: number;
    isStopped: boolean;
}

const look = (): Sight => {
    const { NewBieStepStorC, CurrencyStoreC } = _$zu.require('app_b/ecs/component/school_store_c');
    const { TimelineC } = _$zu.require('app_b/scene/component/timeline_c');
    const { SchoolScene } = _$zu.require('app_b/constant/scene_data');
    const { PauseSingle } = _$zu.require('zu_common/scene/single/global');
    const { Matrix, Vector3 } = _$zu.require('@babylonjs/core/Maths/math.vector');
    const { findNodeByAttr } = _$zu.require('zu_gui/widget/vnode');
    const { world } = _$zu.require('app_b/scene/world_init').SceneMap;
    const root = _$zu.require('zu_gui/main').getRoot();
    const data = (single: unknown) => world.fetchData(single).data;
    const all = (widget: Widget): Widget[] => [widget, ...widget.children.flatMap(all)];
    const widgets = all(root);

    const middle = (element?: Element): Point[] => {
        if (!element) return [];
        const { x, y, width, height } = element.getBoundingClientRect();
        const [left, top] = root.vdocument.toScreenPoint(x + width / 2, y + height / 2);
        return left > 0 && top > 0 && left < innerWidth && top < innerHeight ? [[left, top]] : [];
    };
    /** The first child of the finger's widget lies where the finger points. */
    const fingers = widgets
        .filter(({ name }) => name === 'app_c-red_dot-arrowTips-arrowTips')
        .flatMap(({ children }) => middle(children[0]?.tree?.realNode));
    const lights = (): Point[] => {
        const [light] = SchoolScene.recycle?.renderModelManage.modelsOf('eff_begin02')?.values() ?? [];
        const scene = SchoolScene.sceneStruct?.impl;
        if (!light?.model.isLoaded || !scene?.activeCamera) return [];
        const place = light.anchor.getAbsolutePosition();
        const view = scene.activeCamera.viewport.toGlobal(innerWidth, innerHeight);
        const { x, y } = Vector3.Project(place, Matrix.Identity(), scene.getTransformMatrix(), view);
        return [[x, y]];
    };
    const elements: { nodeValue?: unknown }[] = root.vdocument.elementMap.filter(Boolean);
    const words = elements.flatMap((one) => {
        const [at] = one.nodeValue ? middle(one as Element) : [];
        return at ? [{ text: String(one.nodeValue), at }] : [];
    });
    const thanks = words.flatMap(({ text, at }) => (['确定', '直接收下', '领取', '继续'].includes(text) ? [at] : []));
    const crosses = widgets
        .filter(({ name }) => name === 'app_c-close-close')
        .flatMap(({ children }) => middle(children[0]?.tree?.realNode));

    const screens: string[] = root.children.map(({ name }: Widget) => name.split('-').at(-1));
    // After an absence, its report and a dialogue can cover each other.
    const front = screens.filter((name) => ['newbie_story', 'score', 'offlineIncome'].includes(name)).at(-1);

    const { step, isNewbie, middleEaxmStep, libraryStep, poupedQues, clickFlyAd, clickParent } = data(NewBieStepStorC);
    const { day, sec } = data(TimelineC).schoolTimeInfo;
    return {
        asks: [...thanks.slice(-1), ...fingers.slice(-1), ...lights()][0],
        // Most pages close when a player taps beside the page.
        ways: [...crosses, [4, innerHeight * 0.4], [innerWidth / 2, innerHeight - 4]],
        isTalking: !!front && front !== 'offlineIncome',
        speech: [innerWidth / 2, innerHeight * 0.83],
        flyers: widgets.flatMap(({ tree }) => middle(findNodeByAttr(tree, 'id', 'flyesAd')?.realNode))[0],
        words,
        screens,
        guide: { step, isNewbie, middleEaxmStep, libraryStep, poupedQues, clickFlyAd, clickParent },
        day,
        sec,
        money: data(CurrencyStoreC).hasCurrency(),
        isStopped: data(PauseSingle).isPause,
    };
};

export const seeFinger = (page: Page) => page.evaluate(look);
