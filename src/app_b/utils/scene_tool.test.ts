import '@babylonjs/core/Culling/ray';
import { Camera } from '@babylonjs/core/Cameras/camera';
import { FreeCamera } from '@babylonjs/core/Cameras/freeCamera';
import { NullEngine, NullEngineOptions } from '@babylonjs/core/Engines/nullEngine';
import type { StandardMaterial } from '@babylonjs/core/Materials/standardMaterial';
import { Texture } from '@babylonjs/core/Materials/Textures/texture';
import { Vector3 } from '@babylonjs/core/Maths/math.vector';
import { CreateBox } from '@babylonjs/core/Meshes/Builders/boxBuilder';
import { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import type { Scene } from '@babylonjs/core/scene';
import type { GLTFLoader } from '@babylonjs/loaders/glTF/2.0/glTFLoader';
import { SchoolScene } from 'app_b/constant/scene_data';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { ModelObj } from 'zu_babylon/model_obj';
import { Engine } from 'zu_babylon/render3d/engine';
import { createZuMaterial } from 'zu_babylon/render3d/zu_material';
import { SceneManager, SceneManagerData } from 'zu_babylon/scene';
import type { GuiEvent } from 'zu_gui/engine/event_base';
import { ResTab } from 'zu_utils/res/res_mgr';
import { registPBRFactory, registPBRMetallicRoughness, registPBRSpecularGlossiness } from './pbr_materail_load';
import * as tools from './scene_tool';

vi.mock('zu_gui/main', () => ({ getRoot: () => ({ addClickListener() {} }) }));

let scene: Scene;

beforeEach(() => {
    Engine.prepare(new ResTab());
    SceneManagerData.engine = new NullEngine() as unknown as Engine;
    SceneManagerData.canvas = { width: 1000, height: 2000 } as HTMLCanvasElement;
    SceneManagerData.sceneMap.clear();
    scene = SceneManager.createScene('MAIN_SCENE').impl;
});

it('converts pointer events to pixels of the canvas, and keeps the pointer id', () => {
    const sourceEvent = { clientX: 10, clientY: 20, pointerId: 3 };
    const event = { sourceEvent, source: { document: { pixelRatio: 2 } } } as unknown as GuiEvent;
    expect(tools.transEvent(event)).toMatchObject({
        x: 20,
        y: 40,
        clientX: 20,
        clientY: 40,
        pointerId: 3,
        sourceEvent,
    });
});

it('finds the camera position for a ground point at any height', () => {
    const { x, y, z } = tools.projectionPointTransHeightPlane({ x: 3, z: 4 });
    expect(y).toBe(50);
    expect({ x, z }).toEqual(tools.sceneCoordinateProjectionTransformation(3, 4));
    const low = tools.projectionPointTransHeightPlane({ x: 3, z: 4 }, 25);
    expect((low.x - 3) / (x - 3)).toBeCloseTo(0.5);
});

it('converts units of the ground to pixels', () => {
    const camera = new FreeCamera('eye', Vector3.Zero(), scene);
    SchoolScene.camera = Object.assign(camera, { orthoTop: 20, orthoRight: 10 });
    expect(tools.getSensibility()).toEqual({ x: 50, z: 25 });
});

it.each([
    ['the bubble', 0, 0, true],
    ['a finger beside it', 20, -10, true],
    ['the student below it', 0, 50, true],
    ['a finger beside the student', -20, 45, true],
    ['the ground beyond that', 30, 0, false],
    ['the ground below', 0, 110, false],
])('a tap on %s picks the bubble of a student: %i, %i', (_place, right, down, isPicked) => {
    SceneManagerData.engine = new NullEngine({
        ...new NullEngineOptions(),
        renderWidth: 1000,
        renderHeight: 2000,
    }) as never;
    const struct = SceneManager.createScene('MAIN_SCENE');
    const camera = new FreeCamera('eye', new Vector3(0, 0, -10), struct.impl);
    camera.mode = Camera.ORTHOGRAPHIC_CAMERA;
    // One unit takes 50 pixels.
    Object.assign(camera, { orthoLeft: -10, orthoRight: 10, orthoTop: 20, orthoBottom: -20 });
    const bubble = CreateBox('bubble', { size: 0.2 }, struct.impl);
    bubble._I_PICK = { pickEventKey: 'pickStuBubble' } as never;
    struct.impl.updateTransformMatrix(true);
    bubble.computeWorldMatrix(true);
    tools.ProjectCustomTool.formatEvent(struct);
    const picked: unknown[] = [];
    struct.addClickListen(({ rayInfo }) => picked.push(rayInfo.pickedMesh));
    struct.onPointerClick({ x: 500 + right, y: 1000 + down });
    expect(picked).toEqual([isPicked ? bubble : null]);
});

it('splits pairs, and detects empty collections', () => {
    expect(
        tools.getVertextArray([
            [1, 2],
            [3, 4],
        ]),
    ).toEqual([
        [1, 3],
        [2, 4],
    ]);
    expect([[], {}, [0], { a: 0 }].map(tools.isEmpty)).toEqual([true, true, false, false]);
});

it('caches textures by name', () => {
    const card = tools.getTextureByName('card');
    expect([card.hasAlpha, card.url]).toEqual([true, expect.stringMatching(/images\/card\.png$/)]);
    expect(tools.getTextureByName('card')).toBe(card);
});

describe('an animation', () => {
    const [from, to] = [Vector3.Zero(), new Vector3(4, 0, 0)];

    it('of a move is a group that is disposed at its end, or a plain animation', () => {
        const node = new TransformNode('card', scene);
        const group = tools.createMoveAnimation('Fly', node, from, to, 30, 30);
        expect([group.name, group.targetedAnimations[0].target]).toEqual(['FlyAnimationGroup', node]);
        group.onAnimationGroupEndObservable.notifyObservers(group);
        expect(scene.animationGroups).toEqual([]);
        const alone = tools.createMoveAnimation('Fly', node, from, to, 30, 30, false);
        expect(alone.getKeys().map(({ frame }) => frame)).toEqual([0, 30]);
        expect(scene.animationGroups).toEqual([]);
    });

    it('bounces an object that is placed', () => {
        const [{ animation }] = tools.createPutAnmiation('put', new TransformNode('desk', scene)).targetedAnimations;
        expect(animation.getKeys().map(({ frame, value }) => [frame, value.y])).toEqual([
            [0, 1],
            [5, 1.1],
            [10, 0.9],
            [15, 1.05],
            [20, 1],
        ]);
    });

    it('of a model is played at its usual speed', () => {
        const setAnim = vi.fn();
        tools.playModelAnim({ setAnim } as unknown as ModelObj, 'open', true);
        expect(setAnim).toHaveBeenCalledWith({ animName: 'open', isLoop: true, speed: 1 });
    });
});

describe('physically based materials', () => {
    registPBRFactory();
    registPBRMetallicRoughness();
    registPBRSpecularGlossiness();
    const red = [1, 0, 0];
    const texture = { index: 0, offset: [0.5, 0], scale: [2, 1], level: 0.8 };
    const make = async (config: object) => {
        const texture = new Texture(null, scene);
        const loadTextureInfoAsync = vi.fn(async (_at: string, _info: object, assign: (one: Texture) => void) =>
            assign(texture),
        );
        const loader = { babylonScene: scene, loadTextureInfoAsync } as unknown as GLTFLoader;
        const material = createZuMaterial(loader, { index: 2, extensions: { ZU_material: config } });
        return {
            material: material as StandardMaterial,
            loadTextureInfoAsync,
        };
    };

    it.each([
        [{ type: 'PBRSpecularGlossiness', glossiness: 1, specularColor: red, diffuseColor: red }, 'diffuseTexture'],
        [{ type: 'PBRMetallicRoughness', metallic: 1, roughness: 0, baseColor: red }, 'baseTexture'],
        [{ type: 'PBR', metallic: 1, roughness: 0, albedoColor: red, reflectivityColor: red }, 'albedoTexture'],
    ])('have the colours of their configuration: %o', async (config, slot) => {
        const { material, loadTextureInfoAsync } = await make({ ...config, [slot]: texture, cull: 'off' });
        expect([material.diffuseColor, material.specularColor].map((color) => color.asArray())).toEqual([red, red]);
        expect(material.backFaceCulling).toBe(false);
        expect(loadTextureInfoAsync.mock.calls[0][0]).toBe(`/materials/2/ZU_material/${slot}`);
        const { uOffset, uScale, level } = material.diffuseTexture as Texture;
        expect([uOffset, uScale, level]).toEqual([0.5, 2, 0.8]);
    });

    it('can be graded, and rendered inside out', async () => {
        const config = { type: 'PBR', metallic: 0, roughness: 1, albedoColor: red, reflectivityColor: red };
        const [plain, inside] = await Promise.all([
            make(config),
            make({ ...config, cull: 'front', HSB: [30, 50, 10] }),
        ]);
        expect(inside.material.sideOrientation).not.toBe(plain.material.sideOrientation);
        expect(inside.material.imageProcessingConfiguration.colorCurves?.globalSaturation).toBe(50);
    });
});
