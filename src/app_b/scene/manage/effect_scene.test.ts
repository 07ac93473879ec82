import { FreeCamera } from '@babylonjs/core/Cameras/freeCamera';
import { NullEngine, NullEngineOptions } from '@babylonjs/core/Engines/nullEngine';
import { Vector3 } from '@babylonjs/core/Maths/math.vector';
import { expect, it, vi } from 'vitest';
import { Engine } from 'zu_babylon/render3d/engine';
import { SceneManager, SceneManagerData } from 'zu_babylon/scene';
import { ResTab } from 'zu_utils/res/res_mgr';
import { EffectScene, getEffectPoint, getScreenPoint } from './effect_scene';

vi.mock('zu_gui/main', () => ({ getRoot: () => ({ vdocument: { width: 1024, height: 1920 } }) }));

it('finds the point that a camera shows at a position of the GUI', () => {
    // The canvas is half as wide and half as high as the GUI.
    const size = { renderWidth: 512, renderHeight: 960 };
    Engine.prepare(new ResTab());
    SceneManagerData.engine = new NullEngine(Object.assign(new NullEngineOptions(), size)) as unknown as Engine;
    SceneManagerData.canvas = { width: 512, height: 960 } as HTMLCanvasElement;
    EffectScene.init();
    const { x, y } = getEffectPoint(0, 480);
    expect([x, y]).toEqual([-6.4, 6].map((value) => expect.closeTo(value)));

    const school = SceneManager.createScene('MAIN_SCENE');
    const camera = new FreeCamera('above', new Vector3(3, 10, 5), school.impl);
    camera.setTarget(new Vector3(3, 0, 5.0001));
    school.addCamera(camera);
    const below = getScreenPoint(512, 960, 'above', school)!;
    expect(below.asArray()).toEqual([3, 0, 5].map((value) => expect.closeTo(value, 1)));
    expect(getScreenPoint(0, 0, 'nobody', school)).toBeUndefined();
});
