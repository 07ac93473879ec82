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

/** A pointer event of the GUI, in pixels of the canvas. */
export interface ScenePointer {
    x: number;
    y: number;
    clientX: number;
    clientY: number;
    sourceEvent: unknown;
}

/** Knows what else of the host's events is told: which finger, which button. */
const format = new FormatEvent();

export function transEvent(event: GuiEvent): ScenePointer {
    const sourceEvent = event.sourceEvent as HostEvent;
    const ratio = event.source?.document?.pixelRatio ?? 1;
    const [x, y] = [sourceEvent.clientX * ratio, sourceEvent.clientY * ratio];
    const pointer = { x, y, clientX: x, clientY: y, sourceEvent };
    format.recordEventAttr(sourceEvent, pointer);
    return pointer;
}

/** Half a finger's width, in pixels of the page. */
const FINGER = 24;
/** Height of a student's bubble above the middle of the body, in units of the scene. */
const BUBBLE_HEIGHT = 1.4;

/** Finds the bubble of a student when the tap misses it but meets the student, or the space around within a finger's width. */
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
    /** Taps that the GUI lets through find the scene's meshes; all else of the pointer the game hands on itself. */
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

/** The camera never turns: from a height it always looks at the ground that lies so far ahead. */
const ahead = (height: number): Spot => ({
    x: height * Math.cos((35 * Math.PI) / 180),
    z: -height * Math.cos((55 * Math.PI) / 180),
});
const AHEAD = ahead(CAMERA_INIT.y);

/** The place on the ground in the middle of the picture that a camera at (x, z) takes, or the other way round. */
export function sceneCoordinateProjectionTransformation(x?: number | null, z?: number | null, toView = false): Spot {
    const own = x === undefined || x === null || z === undefined || z === null;
    const from = own ? (SchoolScene.camera as unknown as { position: Spot }).position : { x: x!, z: z! };
    const way = toView ? 1 : -1;
    return { x: from.x + way * AHEAD.x, z: from.z + way * AHEAD.z };
}

/** Where a camera at a height would have to stand to look at a place on the ground. */
export function projectionPointTransHeightPlane({ x, z }: Spot, height = 50): Spot & { y: number } {
    const way = ahead(height);
    return { x: x - way.x, y: height, z: z - way.z };
}

/** How many pixels of the canvas make one unit of the picture, along its height and along its width. */
export function getSensibility(): Spot {
    const { width, height } = SceneManagerData.canvas;
    const { orthoTop, orthoRight } = SchoolScene.camera!;
    // What lies on the ground looks half as long from above.
    return { x: width / (2 * orthoRight!), z: height / (4 * orthoTop!) };
}

/** The place of a plane that lies below a point of the picture. */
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

/** Where a place is seen: percent of the picture from its right and lower edges. */
export function findOnScreen(place: Vector3, scene: SceneStruct | undefined = SchoolScene.sceneStruct) {
    const camera = scene?.camera;
    if (!scene || !camera) return undefined;
    const whole = { x: 0, y: 0, width: 100, height: 100 };
    const { x, y } = Vector3.Project(place, Matrix.Identity(), scene.impl.getTransformMatrix(), whole as Viewport);
    return { right: 100 - x, bottom: 100 - y };
}

/** Whether a place lies inside an outline. */
export function pnpoly(count: number, xs: ArrayLike<number>, zs: ArrayLike<number>, x: number, z: number): boolean {
    let isInside = false;
    for (let i = 0, j = count - 1; i < count; j = i++) {
        const crosses = zs[i] > z !== zs[j] > z;
        if (crosses && x < ((xs[j] - xs[i]) * (z - zs[i])) / (zs[j] - zs[i]) + xs[i]) isInside = !isInside;
    }
    return isInside;
}

/** On whom a mesh stands: the node whose name matches, or else the topmost one. */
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

/** Pairs as two lists: all that come first, and all that come second. */
export const getVertextArray = <T>(pairs: readonly (readonly [T, T])[]): [T[], T[]] => [
    pairs.map(([first]) => first),
    pairs.map(([, second]) => second),
];

export const isEmpty = (collection: object): boolean => Object.keys(collection).length === 0;

// ---- scenes

export const getMainScene = () => SceneManagerData.sceneMap.get(SceneNameGroup.mainSceneName)!;
export const getEffectScene = () => SceneManagerData.sceneMap.get(SceneNameGroup.effectSceneName)!;

const textures = new Map<string, Texture>();

/** A picture of the 3D files, read once. */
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

/** An animation group that is gone once it has been played. */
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

/** Moves a target from one place to another, once the group is started; or tells the move alone. */
export function createMoveAnimation(...move: [...Move, asGroup?: true, easing?: EasingFunction]): AnimationGroup;
export function createMoveAnimation(...move: [...Move, asGroup: false, easing?: EasingFunction]): Animation;
export function createMoveAnimation(
    ...[name, target, from, to, rate, endFrame, asGroup = true, easing]: [...Move, boolean?, EasingFunction?]
) {
    const move = createMove(name, from, to, rate, endFrame, easing);
    return asGroup ? createPassing(name, getMainScene(), target, [move]) : move;
}

/** A thing that has just been put down springs back a little. */
export function createPutAnmiation(name: string, target: unknown): AnimationGroup {
    const keys = [1, 1.1, 0.9, 1.05, 1].map((size, i): [number, Vector3] => [i * 5, new Vector3(size, size, size)]);
    const spring = animate(name, 'scaling', 50, ANIMATIONTYPE_VECTOR3, keys);
    return createPassing(name, getMainScene(), target, [spring]);
}

export const playModelAnim = (model: ModelObj, animName: string, isLoop: boolean, speed = 1, endCall?: () => void) =>
    model.setAnim({ animName, isLoop, speed, endCall });

const MOVE_FRAMES = 30;

/** Moves the camera within so many seconds. A second move takes over from the first. */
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

/** Lets a card fly to its place and grow on the way, or shrink and vanish. */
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
    const way = createMove(name, from, to, rate, endFrame);
    return createPassing(name, getEffectScene(), model.rootImpl, [way, growth], () => {
        model.setRotate([0, 0, 0]);
        end?.();
    });
}

/** Starts a model's particles; `end` is called so many milliseconds before the longest of them stops. */
export function playParticle(model: ModelObj, end?: () => void, lead = 0): IParticleSystem | undefined {
    const systems = model.particleSysList;
    for (const system of systems) system.start();
    const [longest] = [...systems].sort((a, b) => b.targetStopDuration - a.targetStopDuration);
    const duration = (longest?.targetStopDuration ?? 0) * 1000 - lead;
    if (end) setTimeout(end, Math.max(0, duration));
    return longest;
}

/** An order by chance, in place. */
export function shuffle<T>(list: T[], random: () => number = Math.random): T[] {
    for (let i = list.length - 1; i > 0; i--) {
        const other = Math.floor(random() * (i + 1));
        [list[i], list[other]] = [list[other], list[i]];
    }
    return list;
}

export { endInstanceMaskColor, initInstanceMaskColor } from 'app_b/scene/render/utils/highlight';
