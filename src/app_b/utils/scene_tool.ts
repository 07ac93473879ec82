import { Animation } from '@babylonjs/core/Animations/animation';
import { AnimationGroup } from '@babylonjs/core/Animations/animationGroup';
import type { EasingFunction } from '@babylonjs/core/Animations/easing';
import type { Camera } from '@babylonjs/core/Cameras/camera';
import { Texture } from '@babylonjs/core/Materials/Textures/texture';
import type { Plane } from '@babylonjs/core/Maths/math.plane';
import { Matrix, Vector3 } from '@babylonjs/core/Maths/math.vector';
import type { Viewport } from '@babylonjs/core/Maths/math.viewport';
import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import type { IParticleSystem } from '@babylonjs/core/Particles/IParticleSystem';
import { SchoolScene } from 'app_b/constant/scene_data';
import { CAMERA_INIT, SceneNameGroup } from 'app_b/constant/scene_data_show_con';
import type { ModelObj } from 'zu_babylon/model_obj';
import { SceneManager, SceneManagerData } from 'zu_babylon/scene';
import type { SceneStruct } from 'zu_babylon/scene_struct';
import { getResPath } from 'zu_babylon/scene_tool';
import type { GuiEvent } from 'zu_gui/engine/event_base';
import { getRoot } from 'zu_gui/main';
import { FormatEvent, type HostEvent } from 'zu_gui/root/format_event';

// ---- pointer events

/** Pointer event of the GUI, in pixels of the canvas. */
export interface ScenePointer {
    x: number;
    y: number;
    clientX: number;
    clientY: number;
    sourceEvent: unknown;
}

/** Copies the fields of a host event that need no conversion, such as the pointer id and the button. */
const format = new FormatEvent();

export function transEvent(event: GuiEvent): ScenePointer {
    const sourceEvent = event.sourceEvent as HostEvent;
    const ratio = event.source?.document?.pixelRatio ?? 1;
    const [x, y] = [sourceEvent.clientX * ratio, sourceEvent.clientY * ratio];
    const pointer = { x, y, clientX: x, clientY: y, sourceEvent };
    format.recordEventAttr(sourceEvent, pointer);
    return pointer;
}

/** Half a finger's width, in CSS pixels. */
const FINGER = 24;
/** Distance from the middle of a bubble down to the student below it, in units of the scene. */
const BUBBLE_HEIGHT = 1.4;

/** Finds a student's bubble for a tap on the student, or close beside the student or the bubble. */
function findBubbleNear({ impl }: SceneStruct, x: number, y: number): AbstractMesh | undefined {
    const { width, height } = SceneManagerData.canvas;
    const view = { x: 0, y: 0, width, height } as Viewport;
    const project = (place: Vector3) =>
        Vector3.Project(place, Matrix.IdentityReadOnly, impl.getTransformMatrix(), view);
    let nearest: AbstractMesh | undefined;
    let reach = FINGER * (getRoot()?.eventFormat?._vdocument?.pixelRatio ?? 1);
    for (const mesh of impl.meshes) {
        if (mesh._I_PICK?.pickEventKey !== 'pickStuBubble' || !mesh.isPickable || !mesh.isEnabled()) continue;
        const place = mesh.getBoundingInfo().boundingBox.centerWorld;
        const bubble = project(place);
        const body = project(place.subtractFromFloats(0, BUBBLE_HEIGHT, 0));
        const distance = Math.hypot(x - bubble.x, y - Math.min(Math.max(y, bubble.y), body.y));
        if (distance < reach) [nearest, reach] = [mesh, distance];
    }
    return nearest;
}

export const ProjectCustomTool = {
    /** Picks meshes with the taps that the GUI lets through. Detaches the 3D engine's own pointer handling. */
    formatEvent(scene: SceneStruct): void {
        SceneManager.formatScenePointerEvent(scene);
        getRoot().addClickListener((event) => {
            if (event.isSendNextLayer && !scene.impl.isDisposed) scene.onPointerClick(transEvent(event));
        });
        scene.onPointerClick = (event) => {
            const { x, y } = event as ScenePointer;
            const rayInfo = scene.impl.pickBox(x, y);
            rayInfo.pickedMesh ??= findBubbleNear(scene, x, y) ?? null;
            for (const listener of scene.pointerClickListenMap.values()) listener({ rayInfo, e: event });
        };
    },
};

// ---- places

export interface Spot {
    x: number;
    z: number;
}

/** Offset from a camera at this height to the ground in the centre of its view. The camera never turns. */
const ahead = (height: number): Spot => ({
    x: height * Math.cos((35 * Math.PI) / 180),
    z: -height * Math.cos((55 * Math.PI) / 180),
});
const AHEAD = ahead(CAMERA_INIT.y);

/**
 * Returns the camera position whose view is centred on the ground at (x, z), or with `toView` the centre of the view of
 * a camera at (x, z). Without coordinates, uses the position of the camera.
 */
export function sceneCoordinateProjectionTransformation(x?: number | null, z?: number | null, toView = false): Spot {
    const own = x === undefined || x === null || z === undefined || z === null;
    const from = own ? (SchoolScene.camera as unknown as { position: Spot }).position : { x: x!, z: z! };
    const sign = toView ? 1 : -1;
    return { x: from.x + sign * AHEAD.x, z: from.z + sign * AHEAD.z };
}

/** Returns the position at which a camera of the given height has a ground position in the centre of its view. */
export function projectionPointTransHeightPlane({ x, z }: Spot, height = 50): Spot & { y: number } {
    const offset = ahead(height);
    return { x: x - offset.x, y: height, z: z - offset.z };
}

/** Estimates how many pixels of the canvas a unit of the ground takes, across (`x`) and up the screen (`z`). */
export function getSensibility(): Spot {
    const { width, height } = SceneManagerData.canvas;
    const { orthoTop, orthoRight } = SchoolScene.camera!;
    // The camera's angle shortens the depth of the ground. Half is an estimate: the exact factor is 0.71.
    return { x: width / (2 * orthoRight!), z: height / (4 * orthoTop!) };
}

/** Returns the point of a plane that a camera shows at the canvas pixel (x, y). */
export function rayIntersectsPlane(
    cameraName: string,
    x: number,
    y: number,
    plane: Plane,
    scene: SceneStruct | undefined = SchoolScene.sceneStruct,
): Vector3 | undefined {
    const camera = scene?.cameraMap.get(cameraName);
    if (!scene || !camera) return undefined;
    const ray = scene.impl.createPickingRay(x, y, Matrix.Identity(), camera);
    return ray.origin.add(ray.direction.scale(ray.intersectsPlane(plane) ?? 0));
}

/** Returns where a position appears in the view, in percent from its right and lower edges. */
export function findOnScreen(place: Vector3, scene: SceneStruct | undefined = SchoolScene.sceneStruct) {
    const camera = scene?.camera;
    if (!scene || !camera) return undefined;
    const whole = { x: 0, y: 0, width: 100, height: 100 };
    const { x, y } = Vector3.Project(place, Matrix.Identity(), scene.impl.getTransformMatrix(), whole as Viewport);
    return { right: 100 - x, bottom: 100 - y };
}

/** Whether a point lies inside a polygon. */
export function pnpoly(count: number, xs: ArrayLike<number>, zs: ArrayLike<number>, x: number, z: number): boolean {
    let isInside = false;
    for (let i = 0, j = count - 1; i < count; j = i++) {
        const crosses = zs[i] > z !== zs[j] > z;
        if (crosses && x < ((xs[j] - xs[i]) * (z - zs[i])) / (zs[j] - zs[i]) + xs[i]) isInside = !isInside;
    }
    return isInside;
}

/**
 * Returns the name of the node that carries a tapped effect. For other meshes, returns the name of the nearest ancestor
 * that matches `pattern`, or of the topmost one if none does.
 */
export function getParticleModelParentName(mesh: AbstractMesh, pattern?: RegExp): string {
    if (mesh._I_PICK?.parentName) return mesh._I_PICK.parentName;
    let top = mesh.name;
    for (let node = mesh.parent; node; node = node.parent) {
        top = node.name;
        if (!pattern) continue;
        pattern.lastIndex = 0;
        if (pattern.test(top)) return top;
    }
    return top;
}

/** Splits pairs into a list of the first and a list of the second values. */
export const getVertextArray = <T>(pairs: readonly (readonly [T, T])[]): [T[], T[]] => [
    pairs.map(([first]) => first),
    pairs.map(([, second]) => second),
];

export const isEmpty = (collection: object): boolean => Object.keys(collection).length === 0;

// ---- scenes

export const getMainScene = () => SceneManagerData.sceneMap.get(SceneNameGroup.mainSceneName)!;
export const getEffectScene = () => SceneManagerData.sceneMap.get(SceneNameGroup.effectSceneName)!;

const textures = new Map<string, Texture>();

/** Returns an image from the folder of the 3D files as a texture, cached by name. */
export function getTextureByName(name: string, extension = 'png'): Texture {
    let texture = textures.get(name);
    const { impl } = getMainScene();
    if (texture?.getScene() !== impl) {
        texture = new Texture(`${getResPath()}images/${name}.${extension}`, impl);
        texture.hasAlpha = true;
        textures.set(name, texture);
    }
    return texture;
}

// ---- animations

const { ANIMATIONTYPE_FLOAT, ANIMATIONTYPE_VECTOR3, ANIMATIONLOOPMODE_CONSTANT } = Animation;

function animate(name: string, path: string, rate: number, type: number, keys: [frame: number, value: unknown][]) {
    const animation = new Animation(name, path, rate, type, ANIMATIONLOOPMODE_CONSTANT);
    animation.setKeys(keys.map(([frame, value]) => ({ frame, value })));
    return animation;
}

export const createAlphaAnimation = (
    name: string,
    path: string,
    rate: number,
    start: number,
    end: number,
    endFrame: number,
): Animation =>
    animate(name, path, rate, ANIMATIONTYPE_FLOAT, [
        [0, start],
        [endFrame, end],
    ]);

function createMove(name: string, from: Vector3, to: Vector3, rate: number, endFrame: number, easing?: EasingFunction) {
    const animation = animate(name, 'position', rate, ANIMATIONTYPE_VECTOR3, [
        [0, from],
        [endFrame, to],
    ]);
    if (easing) animation.setEasingFunction(easing);
    return animation;
}

/** Creates an animation group that is disposed once it has played. */
function createPassing(name: string, scene: SceneStruct, target: unknown, animations: Animation[], end?: () => void) {
    const group = new AnimationGroup(`${name}AnimationGroup`, scene.impl);
    for (const animation of animations) group.addTargetedAnimation(animation, target);
    group.onAnimationGroupEndObservable.addOnce(() => {
        group.dispose();
        end?.();
    });
    return group;
}

type Move = [name: string, target: unknown, from: Vector3, to: Vector3, rate: number, endFrame: number];

/** Creates a movement of a target: a group that is ready to start, or only the animation if `asGroup` is false. */
export function createMoveAnimation(...move: [...Move, asGroup?: true, easing?: EasingFunction]): AnimationGroup;
export function createMoveAnimation(...move: [...Move, asGroup: false, easing?: EasingFunction]): Animation;
export function createMoveAnimation(
    ...[name, target, from, to, rate, endFrame, asGroup = true, easing]: [...Move, boolean?, EasingFunction?]
) {
    const move = createMove(name, from, to, rate, endFrame, easing);
    return asGroup ? createPassing(name, getMainScene(), target, [move]) : move;
}

/** Creates the bounce of an object that has just been placed. */
export function createPutAnmiation(name: string, target: unknown): AnimationGroup {
    const keys = [1, 1.1, 0.9, 1.05, 1].map((size, i): [number, Vector3] => [i * 5, new Vector3(size, size, size)]);
    const spring = animate(name, 'scaling', 50, ANIMATIONTYPE_VECTOR3, keys);
    return createPassing(name, getMainScene(), target, [spring]);
}

export const playModelAnim = (model: ModelObj, animName: string, isLoop: boolean, speed = 1, endCall?: () => void) =>
    model.setAnim({ animName, isLoop, speed, endCall });

const MOVE_FRAMES = 30;

/**
 * Moves the camera to `target` in the given number of seconds. A new move replaces the running one, whose end callback
 * is called immediately.
 */
export function cameraMoveAnimation(
    camera: Camera,
    target: Vector3,
    seconds: number,
    easing?: EasingFunction | null,
    end?: () => void,
): void {
    const { impl } = getMainScene();
    const rate = MOVE_FRAMES / seconds;
    const move = createMove(
        `CamerMove${target.x}`,
        camera.position.clone(),
        target,
        rate,
        MOVE_FRAMES,
        easing ?? undefined,
    );
    impl.stopAnimation(camera);
    impl.beginDirectAnimation(camera, [move], 0, MOVE_FRAMES, false, 1, end);
}

/** Creates the flight of a card, which grows on the way, or shrinks if `shrink` is true. */
export function createCardAnimation(
    name: string,
    model: ModelObj,
    from: Vector3,
    to: Vector3,
    rate: number,
    endFrame: number,
    shrink = false,
    end?: () => void,
): AnimationGroup {
    const sizes: [number, number][] = shrink
        ? [
              [0, 1],
              [endFrame, 0.1],
          ]
        : [
              [0, 0],
              [endFrame - 1, 1.2],
              [endFrame, 1],
          ];
    const keys = sizes.map(([frame, size]): [number, Vector3] => [frame, new Vector3(size, size, size)]);
    const growth = animate(`${name}Scale`, 'scaling', rate, ANIMATIONTYPE_VECTOR3, keys);
    const flight = createMove(name, from, to, rate, endFrame);
    return createPassing(name, getEffectScene(), model.rootImpl, [flight, growth], () => {
        model.setRotate([0, 0, 0]);
        end?.();
    });
}

/** Starts a model's particle systems. Calls `end` when the longest of them stops, or `lead` milliseconds earlier. */
export function playParticle(model: ModelObj, end?: () => void, lead = 0): IParticleSystem | undefined {
    const systems = model.particleSysList;
    for (const system of systems) system.start();
    const [longest] = [...systems].sort((a, b) => b.targetStopDuration - a.targetStopDuration);
    const duration = (longest?.targetStopDuration ?? 0) * 1000 - lead;
    if (end) setTimeout(end, Math.max(0, duration));
    return longest;
}

/** Shuffles a list in place. */
export function shuffle<T>(list: T[], random: () => number = Math.random): T[] {
    for (let i = list.length - 1; i > 0; i--) {
        const other = Math.floor(random() * (i + 1));
        [list[i], list[other]] = [list[other], list[i]];
    }
    return list;
}

export { endInstanceMaskColor, initInstanceMaskColor } from 'app_b/scene/render/utils/highlight';
