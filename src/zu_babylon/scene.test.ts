/*
 * Tests scene management, pointer picking and orthographic cameras on Babylon's `NullEngine`,
 * which draws nothing and needs no canvas. The scene manager keeps its state in statics and in
 * `SceneManagerData`, so the setup before each test empties the scene map and installs a new
 * engine. The helpers create scenes through the manager, as the game does, and reach the Babylon
 * scene through `impl`.
 */
import { FreeCamera } from '@babylonjs/core/Cameras/freeCamera';
import { NullEngine } from '@babylonjs/core/Engines/nullEngine';
import { Vector3 } from '@babylonjs/core/Maths/math.vector';
import { CreateBox } from '@babylonjs/core/Meshes/Builders/boxBuilder';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { ResTab } from 'zu_utils/res/res_mgr';
import { Engine } from './render3d/engine';
import { SceneManager, SceneManagerData } from './scene';
import type { Scene3DEventInfo } from './scene_struct';
import { CameraTool } from './scene_tool';

const named = (name: string) => SceneManager.createScene(name);
/**
 * Registers the camera first and then selects it by name, since adding and selecting are separate
 * steps.
 */
const addCamera = (scene: ReturnType<typeof named>, name = 'eye') => {
    const camera = new FreeCamera(name, Vector3.Zero(), scene.impl);
    scene.addCamera(camera);
    scene.setCurrCamera(name);
    return camera;
};

beforeEach(() => {
    for (const method of ['warn', 'log'] as const) vi.spyOn(console, method).mockImplementation(() => {});
    Engine.prepare(new ResTab());
    SceneManagerData.sceneMap.clear();
    SceneManagerData.mainscene = undefined;
    // The two added functions do nothing. They stand in for methods of the game's engine on top of
    // what `NullEngine` has.
    SceneManagerData.engine = Object.assign(new NullEngine(), {
        resetGL() {},
        disableScissor() {},
    }) as unknown as Engine;
});

describe('scenes', () => {
    it('exist once per name until they are disposed', () => {
        const first = named('a');
        expect(named('a')).toBe(first);
        SceneManager.setMainScene(first);
        SceneManager.disposeScene('a');
        // The entries are evaluated in order: the first `named('a')` creates a new scene, and the
        // second returns that one, which starts paused. The main scene is read last, which shows
        // that creating a scene doesn't make it the main one.
        expect([named('a') === first, named('a').renderFlag, SceneManagerData.mainscene]).toEqual([
            false,
            'pause',
            undefined,
        ]);
    });

    it('are drawn only as the active main scene with a camera, but render callbacks always run', () => {
        const scene = named('a');
        const drawn = vi.spyOn(scene.impl, 'render').mockImplementation(() => {});
        const around = vi.fn();
        SceneManager.registerBeforeRenderCall(around);
        // Registered twice on purpose: the count of 6 for six frames below shows that the second
        // registration is ignored.
        SceneManager.registerBeforeRenderCall(around);
        // Calls are cleared after the change, so that the result covers exactly one run of
        // `renderLoop`.
        const countAfter = (change: () => void) => {
            change();
            drawn.mockClear();
            SceneManager.renderLoop();
            return drawn.mock.calls.length;
        };
        // The steps build on each other. Only the third has a main scene, a camera and an
        // activation after the camera was added. Removing the camera stops drawing, and activating
        // without one doesn't restart it. The unknown name in the last step leaves no main scene.
        expect([
            countAfter(() => SceneManager.setMainScene(scene)),
            countAfter(() => scene.active()),
            countAfter(() => {
                addCamera(scene);
                scene.active();
            }),
            countAfter(() => scene.removeCamera('eye')),
            countAfter(() => scene.active()),
            countAfter(() => SceneManager.setMainScene(scene, 'unknown')),
        ]).toEqual([0, 0, 1, 0, 0, 0]);
        expect(around).toHaveBeenCalledTimes(6);
        // The callback list is static and isn't emptied by `beforeEach`, so the callback would
        // otherwise run in later tests too.
        SceneManager.unregisterBeforeRenderCall(around);
    });

    it('cannot be activated once disposed', () => {
        const scene = named('a');
        addCamera(scene);
        scene.dispose();
        scene.active();
        scene.pause();
        expect(scene.renderFlag).toBe('dispose');
    });
});

it('a scene passes the picked model to its pointer listeners', () => {
    const scene = named('a');
    // With the canvas at 0, 0, client coordinates equal canvas coordinates.
    Object.assign(scene.engine, { getInputElementClientRect: () => ({ left: 0, top: 0 }) });
    scene.impl.attachControl();
    SceneManager.formatScenePointerEvent(scene);
    // The camera looks along +z from -5, so the box at the origin is in the middle of the view and
    // leaves the corner free.
    addCamera(scene).position.z = -5;
    CreateBox('box', { size: 2 }, scene.impl).rayID = 7;
    scene.active();
    scene.impl.render();
    const events: unknown[] = [];
    const record = (kind: string) => (info: Scene3DEventInfo) => events.push([kind, info.rayInfo.rayID]);
    for (const kind of ['Down', 'Move', 'Up', 'Click'] as const) scene[`add${kind}Listen`](record(kind));
    const [middle, corner] = [
        [scene.engine.getRenderWidth() / 2, scene.engine.getRenderHeight() / 2],
        [1, 1],
    ];
    for (const [clientX, clientY] of [middle, corner]) {
        const event = { clientX, clientY, pointerId: 1, button: 0, buttons: 1, preventDefault() {} };
        for (const kind of ['Move', 'Down', 'Up', 'Click'] as const) scene[`onPointer${kind}`](event);
    }
    // A miss still reaches the listeners, but without an id: four events with 7 for the middle,
    // then four with undefined for the corner.
    expect(events).toEqual(
        [7, undefined].flatMap((rayID) => ['Move', 'Down', 'Up', 'Click'].map((kind) => [kind, rayID])),
    );
});

// The size is half the visible height, and the side follows from the aspect ratio: 12 * 1024 /
// 1920 = 6.4 and 12 * 1080 / 1920 = 6.75.
it.each([
    [1024, 6.4],
    [1080, 6.75],
])('an orthographic camera of size 12 on %i x 1920 sees %f to the side', (width, side) => {
    const camera = addCamera(named('a'));
    CameraTool.changeCameraOrth(camera, 12, width, 1920);
    expect([camera.orthoTop, camera.orthoBottom, camera.orthoRight, camera.orthoLeft]).toEqual([12, -12, side, -side]);
});
