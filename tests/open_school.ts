import type { Page } from 'playwright-core';
import type { World } from 'zu_utils/util/ecs';
import { type Game, openGame, type View } from './game';

/** Summary of the school's state, for comparisons. */
export interface Seen {
    frame: number;
    money: number;
    time: { ter: number; day: number; sec: number };
    rooms: string[];
    people: string[];
}

/** Access to the running school. Defined by `prepareVisit`. */
interface Visit {
    world: World;
    see(): Seen;
    /** Simulates the school as fast as possible until a second of the day. */
    until(second: number): void;
    speed(rate: number): void;
    /** Stops the clock. */
    pause(): void;
    /** Points the camera at a place. `size` is half the height of the visible area. */
    look(x: number, z: number, size: number): void;
    /** Returns the positions of all people except parents and the sponsor, by name. */
    places(): Map<string, number[]>;
    /** Returns the page coordinates of a place in the school. */
    pointOf(place: number[]): [x: number, y: number];
}

declare global {
    var visit: Visit;
}

/** Defines the global `visit` in the page or worker with the school. */
export const prepareVisit = () => {
    const { SceneMap } = _$zu.require('app_b/scene/world_init');
    const { SchoolScene } = _$zu.require('app_b/constant/scene_data');
    const { NpcStoreC } = _$zu.require('app_b/ecs/component/npc_store_c');
    const { CurrencyStoreC, DecorationStoreC } = _$zu.require('app_b/ecs/component/school_store_c');
    const { TimelineC } = _$zu.require('app_b/scene/component/timeline_c');
    const { sceneCoordinateProjectionTransformation } = _$zu.require('app_b/utils/scene_tool');
    const { CameraTool } = _$zu.require('zu_babylon/scene_tool');
    const { PositionC } = _$zu.require('zu_common/scene/component/common');
    const { PreferbEntytyIndex } = _$zu.require('zu_common/scene/component/scene_c');
    const { FrameTime, PauseSingle } = _$zu.require('zu_common/scene/single/global');
    const { calcRun } = _$zu.require('zu_common/scene/util/init_util');
    const { Entity } = _$zu.require('zu_utils/util/ecs');
    const { Matrix, Vector3 } = _$zu.require('@babylonjs/core/Maths/math.vector');
    const { world } = SceneMap;
    const data = (single: unknown) => world.fetchData(single).data;
    const roster = data(NpcStoreC);
    const everybody = (): string[] => [...roster.getNpcMap().keys()];
    /** Whether a person belongs to the school. Students who haven't enrolled yet don't: they may turn back. */
    const belongs = (uname: string) => roster.checkEnrolmentMap(uname) || !uname.includes('student');
    const frame = data(FrameTime);
    globalThis.visit = {
        world,
        see: () => ({
            frame: frame.count,
            money: data(CurrencyStoreC).hasCurrency(),
            time: { ...data(TimelineC).schoolTimeInfo },
            rooms: [...data(DecorationStoreC).info.unlockList].sort(),
            people: everybody().filter(belongs).sort(),
        }),
        until(second) {
            for (let i = 0; i < 721 && data(TimelineC).schoolTimeInfo.sec !== second; i++) {
                frame.maxCount = frame.count + 62;
                calcRun(world);
            }
            frame.maxCount = Number.MAX_SAFE_INTEGER;
        },
        speed(rate) {
            data(PauseSingle).speedRate = rate;
        },
        pause() {
            data(PauseSingle).pause(_$zu.require('zu_utils/lang/time').now());
        },
        look(x, z, size) {
            const { camera, sceneStruct } = SchoolScene;
            const at = sceneCoordinateProjectionTransformation(x, z);
            camera.position.x = at.x;
            camera.position.z = at.z;
            const { engine } = sceneStruct;
            CameraTool.changeCameraOrth(camera, size, engine.getRenderWidth(), engine.getRenderHeight());
        },
        places() {
            const ids = data(PreferbEntytyIndex);
            const positions = world.fetchData(Entity, PositionC);
            return new Map(
                everybody().map((name) => [name, [...(positions.get(ids.getEntryByUname(name))?.value ?? [])]]),
            );
        },
        pointOf(place) {
            const { camera, sceneStruct } = SchoolScene;
            sceneStruct.impl.updateTransformMatrix(true);
            const view = camera.viewport.toGlobal(innerWidth, innerHeight);
            const matrix = sceneStruct.impl.getTransformMatrix();
            const { x, y } = Vector3.Project(Vector3.FromArray(place), Matrix.Identity(), matrix, view);
            return [x, y];
        },
    };
};

const isOpen = () => {
    const exportsOf = (name: string) => globalThis._$zu?._modules.get(name)?.exports;
    const world = exportsOf('app_b/scene/world_init')?.SceneMap?.world;
    const end = exportsOf('app_b/ecs/component/school_fun_c')?.LoginMainEndCmdC;
    return Boolean(world?.fetchSingle(end)?.data.state);
};

/** Waits until the loading screen has closed and the school runs. */
export const enterSchool = async (page: Page) => {
    await page.waitForFunction(isOpen, null, { timeout: 120000, polling: 50 });
    await page.evaluate(prepareVisit);
};

/** Returns where the page shows a text that the game draws: on the developer's panel if it is open, or on a screen. */
export const findText = (wanted: string) => {
    const exportsOf = (name: string) => globalThis._$zu?._modules.get(name)?.exports;
    const panel = exportsOf('zu_common/control_panel/main')?.ControlPanel;
    const root = (panel?.isActive && panel.root) || exportsOf('zu_gui/main')?.getRoot?.();
    const document = root?.vdocument;
    const element = document?.elementMap.find((one?: { nodeValue?: unknown }) => one?.nodeValue === wanted);
    if (!element) return undefined;
    const { x, y, width, height } = element.getBoundingClientRect();
    return document.toScreenPoint(x + width / 2, y + height / 2) as [number, number];
};

/** Waits for a text that the game draws, and returns where the page shows it. */
export const seeText = async (page: Page, text: string) =>
    (await (await page.waitForFunction(findText, text, { timeout: 90000, polling: 50 })).jsonValue())!;

/**
 * Taps a place in the page. Playwright's own click only releases the button once the page has handled the press: in a
 * busy page, that is a long press.
 */
export const tapAt = async (page: Page, x: number, y: number) => {
    await page.mouse.move(x, y);
    await Promise.all([page.mouse.down(), page.mouse.up()]);
};

/**
 * Waits as long as a player looks before a tap. The frames before and after the pause let a busy page draw a new screen
 * and the end of its animation. The game ignores taps on a screen that has just appeared, and for half a second after
 * some taps.
 */
export const takeIn = (page: Page) =>
    page.evaluate(async () => {
        const drawFrames = async () => {
            for (let i = 0; i < 2; i++) await new Promise((done) => requestAnimationFrame(done));
        };
        await drawFrames();
        await new Promise((done) => setTimeout(done, 500));
        await drawFrames();
    });

/** Taps a text that the game draws, once it has stopped moving. */
export const tapText = async (page: Page, text: string) => {
    let place = await seeText(page, text);
    let last: typeof place;
    do {
        last = place;
        await takeIn(page);
        place = await seeText(page, text);
    } while (Math.hypot(place[0] - last[0], place[1] - last[1]) > 1);
    await tapAt(page, ...place);
};

/** Opens the game with a school in operation, without the guide of the first days. */
export const openPage = (view: View = {}): Promise<Game> =>
    openGame({
        ...view,
        before: async (page) => {
            await page.context().addInitScript('window.winit = { env: { new_school: false } };');
            await view.before?.(page);
        },
    });

export const openSchool = async (view?: View): Promise<Game> => {
    const game = await openPage(view);
    await enterSchool(game.page);
    return game;
};
