import type { MarketMoneyC } from 'app_b/ecs/component/school_store_c';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { closeBrowser, type Game } from './game';
import { openSchool } from './open_school';

vi.setConfig({ testTimeout: 120_000, hookTimeout: 120_000 });

let game: Game;

beforeAll(async () => {
    game = await openSchool();
});

afterAll(async () => {
    expect(game.errors).toEqual([]);
    await game.close();
    await closeBrowser();
});

type Thing = 'room' | 'sign' | 'bubble';

/** Brings one thing of the school to the middle of the picture, and tells where it is seen. */
const lookAt = async (thing: Thing) => {
    const { SchoolScene } = _$zu.require('app_b/constant/scene_data');
    const { MarketMoneyC } = _$zu.require('app_b/ecs/component/school_store_c');
    const { area_hit_cfg } = _$zu.require('app_b/cfg/area_mesh_hit/area_mesh_hit.struct');
    const { getMap } = _$zu.require('app_a/util/cfg_map');
    const { Matrix, Vector3 } = _$zu.require('@babylonjs/core/Maths/math.vector');
    const { recycle, camera, sceneStruct } = SchoolScene;
    const middleOf = (effect: string) => {
        const [{ model }] = recycle.renderModelManage.modelsOf(effect).values();
        const [mesh] = model.rootImpl.getChildMeshes();
        mesh.computeWorldMatrix(true);
        return mesh.getBoundingInfo().boundingBox.centerWorld;
    };
    /** A room that was left gives the camera back. */
    const settle = async () => {
        const view = () => [camera.position.x, camera.position.z, camera.orthoTop].join();
        for (let before = ''; before !== view(); ) {
            before = view();
            await new Promise((done) => setTimeout(done, 200));
        }
    };
    const find: Record<Thing, () => { x: number; y: number; z: number }> = {
        room() {
            const room = [...getMap(area_hit_cfg).values()].find(({ perUname }) => perUname === 'school01$cla01');
            const corners: { x: number; z: number }[] = room.coordinate;
            const middle = (axis: 'x' | 'z') => corners.reduce((sum, at) => sum + at[axis], 0) / corners.length;
            return new Vector3(middle('x'), 0, middle('z'));
        },
        sign: () => middleOf('eff_tips01'),
        bubble: () => middleOf('eff_money01'),
    };
    const till = visit.world.fetchData(MarketMoneyC).data as MarketMoneyC;
    if (!till.colletMoney) till.addMoney(75);
    await settle();
    const at = find[thing]();
    visit.look(at.x, at.z, 13);
    const { engine, impl } = sceneStruct;
    impl.updateTransformMatrix(true);
    const view = camera.viewport.toGlobal(engine.getRenderWidth(), engine.getRenderHeight());
    const { x, y } = Vector3.Project(find[thing](), Matrix.Identity(), impl.getTransformMatrix(), view);
    return [x, y] as [number, number];
};

/** A page draws without a graphics card here, and others may be at work beside it. */
const soon = <T>(see: () => Promise<T>, message?: string) => expect.poll(see, { message, timeout: 15_000 });

const isOpen = (screen: string) =>
    _$zu
        .require('zu_gui/main')
        .getRoot()
        .children.some(({ name }: { name: string }) => name === screen);
/** Lamps that are lit lie over everything that can be tapped. */
const areLampsLit = () => {
    const { SchoolScene } = _$zu.require('app_b/constant/scene_data');
    const lamps: Iterable<{ model: { isEnabled: boolean } }> = SchoolScene.recycle.renderModelManage
        .modelsOf('m_light01')
        .values();
    return [...lamps].some(({ model }) => model.isEnabled);
};
const leave = () => _$zu.require('app_b/scene/manage/interaction_manage').Interaction.senceHandleClick();
const takings = () => {
    const { MarketMoneyC } = _$zu.require('app_b/ecs/component/school_store_c');
    return (visit.world.fetchData(MarketMoneyC).data as MarketMoneyC).colletMoney;
};

it.each([
    ['by day', 300, false],
    ['by night', 690, true],
])('a tap reaches a room, a sign and a bubble %s', async (_name, second, isLit) => {
    const { page } = game;
    await page.evaluate((until) => visit.until(until), second);
    await soon(() => page.evaluate(areLampsLit), 'lamps').toBe(isLit);
    const tap = async (thing: Thing) => page.mouse.click(...(await page.evaluate(lookAt, thing)));
    for (const [thing, screen] of [
        ['room', 'app_c-decoration-client-unlock-unlock'],
        ['sign', 'app_c-decoration-client-unlock_areaRoom-unlock_areaRoom'],
    ] as const) {
        await tap(thing);
        await soon(() => page.evaluate(isOpen, screen), thing).toBe(true);
        // Within half a second of a tap no other is heard.
        const isLeft = async () => {
            await page.evaluate(leave);
            return !(await page.evaluate(isOpen, screen));
        };
        await soon(isLeft).toBe(true);
    }
    await tap('bubble');
    await soon(() => page.evaluate(takings)).toBe(0);
});

/** Shows a note that passes by, and tells what of it would take a tap. */
const findHeld = async ([name, props]: [name: string, props: object]) => {
    const { getRoot, popNew } = _$zu.require('zu_gui/main');
    const root = getRoot();
    popNew(name, props);
    await new Promise((done) => setTimeout(done, 400));
    const note = root.children.find((widget: { name: string }) => widget.name === name);
    const held: string[] = [];
    const { eventMgr } = root.vdocument;
    const look = (element: Element) => {
        const { x, y, width, height } = element.getBoundingClientRect();
        const found = eventMgr.pickResult({ x: x + width / 2, y: y + height / 2 });
        if (found === element) held.push(`${(element as unknown as { tag: string }).tag} ${element.nodeValue ?? ''}`);
        for (let kid = element.firstChild; kid; kid = kid.nextSibling) look(kid as Element);
    };
    look(note.tree.realNode);
    return held;
};

it.each<[string, object]>([
    ['app_a-widget-tips-tips', { text: '金钱不足', icon: 'tb_money' }],
    ['zu_common-ui-tips-tips', { text: '金钱不足' }],
    ['app_c-gold-gold_msg', { profit: 50, des: '学费', hei: 335 }],
    ['app_c-time_tips-time_tips', { title: '上课' }],
    ['app_c-time_tips-sub_tips-sub_tips', {}],
    ['app_c-term_tips-term_tips', { ter: 1, day: 2 }],
])('a tap goes through all of %s', async (name, props) => {
    expect(await game.page.evaluate(findHeld, [name, props] as [string, object])).toEqual([]);
});
