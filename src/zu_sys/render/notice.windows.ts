import { coverGame } from '../code_adapter/pointer.canvas';
import { EventType } from '../native/base/screen_event';
import { createCanvas } from './canvas';
import { overlays } from './logo.canvas';
import { showOneByOne } from './notice_queue';
import { quad } from './render_launcher.canvas';
import { fs_texture, vs_texture } from './shader_texture.canvas';
import { Mesh, Scene, ShaderCfg, TextureInstance, WebGLInstance } from './webgl';

const fontOf = (size: number) => `${size}px sans-serif`;

/** Returns a twentieth of the canvas's shorter side: the unit in which the notice is laid out. */
const unitOf = ({ width, height }: HTMLCanvasElement) => Math.min(width, height) / 20;

/** Size of the button, and distance of its upper edge below the centre of the canvas, in units of `unitOf`. */
const BUTTON = { top: 1.2, width: 8, height: 2.2 };

/** Draws the notice: a dark background, and a card in the middle with a title, a text and perhaps a button. */
const paint = ({ width, height }: HTMLCanvasElement, title: string, text: string, label?: string) => {
    const canvas = Object.assign(createCanvas(), { width, height });
    const context = canvas.getContext('2d')!;
    const unit = unitOf(canvas);
    const middle = height / 2;
    const box = (color: string, top: number, across: number, down: number) => {
        context.fillStyle = color;
        context.fillRect((width - across) / 2, top, across, down);
    };
    const write = (color: string, size: number, y: number, line: string) => {
        context.fillStyle = color;
        context.font = fontOf(size);
        context.fillText(line, width / 2, y, 17 * unit);
    };
    context.textAlign = 'center';
    context.textBaseline = 'middle';
    box('rgba(0, 0, 0, 0.55)', 0, width, height);
    box('#FFFDF6', middle - 4.5 * unit, 18 * unit, 9 * unit);
    write('#5C3A21', 1.4 * unit, middle - 2.8 * unit, title);
    write('#7B5A3D', 0.8 * unit, middle - 0.6 * unit, text);
    if (label) {
        box('#FFBD2B', middle + BUTTON.top * unit, BUTTON.width * unit, BUTTON.height * unit);
        write('#5C3A21', unit, middle + (BUTTON.top + BUTTON.height / 2) * unit, label);
    }
    return canvas;
};

/** Whether the pointer is on the button. `card` is the image of the notice, which is stretched to fill the window. */
const isOnButton = (card: HTMLCanvasElement, { clientX, clientY }: PointerEvent) => {
    const unit = unitOf(card);
    const x = ((clientX / innerWidth - 0.5) * card.width) / unit;
    const y = ((clientY / innerHeight - 0.5) * card.height) / unit;
    return Math.abs(x) <= BUTTON.width / 2 && y >= BUTTON.top && y <= BUTTON.top + BUTTON.height;
};

/**
 * Shows a notice over the game, with a title, a text and perhaps a button. It stays until the button is pressed or the
 * returned function is called. Until then, the game receives no new presses.
 */
export const showNotice = showOneByOne(({ title, text, label }, end) => {
    const { canvas } = globalThis as unknown as { canvas: HTMLCanvasElement };
    const engine = new WebGLInstance({ canvas });
    if (!engine.gl) {
        end();
        return undefined;
    }
    const scene = new Scene('notice', engine);
    const card = new Mesh('card', quad('notice', 1, true, engine.gl), new ShaderCfg('notice', vs_texture, fs_texture));
    TextureInstance.loadCall = () => {};
    card.texture = engine.createTexture('notice');
    const image = paint(canvas, title, text, label);
    TextureInstance.loaded(image, 'notice', engine);
    scene.addMesh(card);
    engine.renderLoop = () => {
        scene.viewport = [0, 0, canvas.width, canvas.height];
        scene.render(false);
    };
    const draw = () => engine.loop();
    // Requests its own frames: the game might not be drawing yet.
    const follow = () => {
        if (engine.isDestroy) return;
        draw();
        requestAnimationFrame(follow);
    };
    const close = (isPressed?: boolean) => {
        if (engine.isDestroy) return;
        engine.destroy();
        overlays.delete(draw);
        coverGame();
        end(isPressed);
    };
    let pressed: number | undefined;
    const press = (type: string, event: PointerEvent) => {
        const isOver = !!label && isOnButton(image, event);
        if (type === EventType.PointerDown && isOver) pressed = event.pointerId;
        if (type === EventType.PointerUp && isOver && pressed === event.pointerId) close(true);
    };
    overlays.add(draw);
    coverGame(press);
    follow();
    return () => close();
});
