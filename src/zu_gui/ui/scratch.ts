import { fitTexture, RenderLauncher } from 'zu_gui/effect/scratch/launcher';
import { MouseTrial, type Point } from 'zu_gui/effect/scratch/lib';
import { TextureInstance } from 'zu_gui/effect/webgl';
import type { GuiEvent } from 'zu_gui/engine/event_base';
import { getRoot } from 'zu_gui/main';
import { resetGL } from 'zu_utils/render/gl_state';
import { getGlobal } from 'zu_utils/util/frame_mgr';

/** Size of the area in which the trail is drawn, in pixels. */
type RenderTarget = { availWidth: number; availHeight: number };

/** The trail that follows the pointer, if there is one. */
export let mouseTrial: MouseTrial | undefined;
let renderTarget: RenderTarget | undefined;
let isListening = false;
let isRunning = false;

const view = () => getRoot().vdocument;

/** Converts layout units to pixels of the canvas. */
function pixelOf({ x, y }: GuiEvent): Point {
    const { scale, viewPort, isRotate } = view();
    if (isRotate) return [viewPort.x + viewPort.width - y * scale, x * scale + viewPort.y];
    return [x * scale + viewPort.x, y * scale + viewPort.y];
}

const down = (event: GuiEvent) => {
    mouseTrial?.downCall(pixelOf(event));
    if (!isRunning && !renderTarget) run();
};
const move = (event: GuiEvent) => mouseTrial?.moveCall(pixelOf(event));
const up = () => mouseTrial?.upCall();

/** Requests the next frame, until the trail has faded or is stopped. */
function run() {
    const isOver = !mouseTrial || (!mouseTrial.downFlag && !mouseTrial.mesh?.dataBufferCfg.face.length);
    isRunning = isListening && !isOver;
    view().dirtyDebug = isRunning; // Otherwise, an unchanged GUI isn't redrawn under the trail.
    if (isRunning) view().addFramCallBefore(next);
}

const next = () => {
    getGlobal().setAfter(draw);
    run();
};

/** Draws the trail on top of everything else in the frame. */
function draw() {
    const { scene, webgldemo } = RenderLauncher;
    if (!isListening || !mouseTrial || !scene || !webgldemo?.gl) return;
    const { viewPortWidth, viewPortHeight, isRotate } = view();
    const size = [viewPortWidth, viewPortHeight].map(Math.trunc);
    const [width, height] = isRotate ? size.reverse() : size;
    mouseTrial.update(MouseTrial.UpdateSpeed);
    scene.viewport = [0, 0, renderTarget?.availWidth ?? width, renderTarget?.availHeight ?? height];
    scene.render(false);
    resetGL(webgldemo.gl);
}

function makeTrail() {
    const root = getRoot();
    const mesh = RenderLauncher.active(root.canvas!);
    const gl = RenderLauncher.webgldemo?.gl;
    if (!mesh || !gl) return;
    const { viewPortWidth, viewPortHeight, isRotate } = root.vdocument;
    const [width, height] = isRotate ? [viewPortHeight, viewPortWidth] : [viewPortWidth, viewPortHeight];
    mouseTrial = new MouseTrial(mesh, gl, width, height);
    mouseTrial.update();
    resetGL(gl);
}

/** Starts to draw a trail that follows the pressed pointer. */
export function activate() {
    const root = getRoot();
    if (!root) throw new Error('activate scratch fail, root is not exist');
    if (!mouseTrial) makeTrail();
    if (isListening) return;
    isListening = true;
    root.addDownListener(down);
    root.addUpListener(up);
    root.addMoveListener(move);
}

/** Stops the trail, but keeps it for the next time. */
export function frozen() {
    if (!isListening) return;
    isListening = false;
    const root = getRoot();
    root.removeDownListener(down);
    root.removeUpListener(up);
    root.removeMoveListener(move);
}

export function destroy() {
    frozen();
    RenderLauncher.destroy();
    mouseTrial = undefined;
    renderTarget = undefined;
}

export function setRenderTarget(target: RenderTarget | undefined) {
    renderTarget = target;
}

/** Must be called when the size of the screen has changed. */
export function resetSize(target?: RenderTarget) {
    if (target) renderTarget = target;
    if (!mouseTrial) return;
    RenderLauncher.destroy();
    mouseTrial = undefined;
    if (!isListening) return;
    frozen();
    activate();
}

export function useTexture(image?: HTMLImageElement) {
    const { mesh } = mouseTrial ?? {};
    const engine = RenderLauncher.webgldemo;
    if (!mouseTrial || !mesh || !engine) return;
    const before = mesh.texture;
    mesh.texture = image && engine.createTexture(image.src);
    if (image) {
        TextureInstance.loaded(fitTexture(image), image.src, engine);
        mouseTrial.color = [0, 0, 0];
        resetGL(engine.gl!);
    }
    if (before !== mesh.texture) before?.remove();
}

/** Sets the colour of the trail. Each component is between 0 and 1. */
export function useColor(r: number, g: number, b: number) {
    if (!mouseTrial) return;
    mouseTrial.color = [r, g, b];
    useTexture();
}

/** Sets the width of the trail. On a larger canvas, the trail is wider in proportion. */
export function useWeight(weight: number) {
    if (mouseTrial) mouseTrial.weight = weight * view().scale;
}
