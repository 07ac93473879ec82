import { cover } from '../native/base/event';
import { EventType } from '../native/base/screen_event';
import { createCanvas } from './canvas';
import { overlays } from './logo.canvas';
import { inTurn } from './notice_turns';
import { quad } from './render_launcher.canvas';
import { fs_texture, vs_texture } from './shader_texture.canvas';
import { Mesh, Scene, ShaderCfg, TextureInstance, WebGLInstance } from './webgl';

const fontOf = (size: number) => `${size}px sans-serif`;

/** The whole screen darkened, and a card in its middle: a title, a line, and perhaps a button. */
const paint = ({ width, height }: HTMLCanvasElement, title: string, text: string, label?: string) => {
    const canvas = Object.assign(createCanvas(), { width, height });
    const context = canvas.getContext('2d')!;
    const unit = Math.min(width, height) / 20;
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
        box('#FFBD2B', middle + 1.2 * unit, 8 * unit, 2.2 * unit);
        write('#5C3A21', unit, middle + 2.3 * unit, label);
    }
    return canvas;
};

/**
 * Tells the player something where the game itself can't: a title, a line, and what to do about it. It stays until the
 * player presses it or the function that this gives is called.
 */
export const showNotice = inTurn(({ title, text, label }, end) => {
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
    TextureInstance.loaded(paint(canvas, title, text, label), 'notice', engine);
    scene.addMesh(card);
    engine.renderLoop = () => {
        scene.viewport = [0, 0, canvas.width, canvas.height];
        scene.render(false);
    };
    const draw = () => engine.loop();
    // Before the game has frames of its own the notice draws itself.
    const follow = () => {
        if (engine.isDestroy) return;
        draw();
        requestAnimationFrame(follow);
    };
    const close = (isPressed?: boolean) => {
        if (engine.isDestroy) return;
        engine.destroy();
        overlays.delete(draw);
        cover.take = undefined;
        end(isPressed);
    };
    const press = (type: string, event: unknown) => {
        if (type !== EventType.PointerUp || !label) return;
        const { clientX, clientY } = event as PointerEvent;
        const unit = Math.min(innerWidth, innerHeight) / 20;
        const [x, y] = [(clientX - innerWidth / 2) / unit, (clientY - innerHeight / 2) / unit];
        // The button, and a little around it.
        if (Math.abs(x) < 4.4 && y > 0.8 && y < 3.8) close(true);
    };
    overlays.add(draw);
    cover.take = press;
    follow();
    return () => close();
});
