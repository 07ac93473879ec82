import { ArcRotateCamera } from '@babylonjs/core/Cameras/arcRotateCamera';
import { Engine } from '@babylonjs/core/Engines/engine';
import { HemisphericLight } from '@babylonjs/core/Lights/hemisphericLight';
import { StandardMaterial } from '@babylonjs/core/Materials/standardMaterial';
import { DynamicTexture } from '@babylonjs/core/Materials/Textures/dynamicTexture';
import { Vector3 } from '@babylonjs/core/Maths/math.vector';
import { CreateBox } from '@babylonjs/core/Meshes/Builders/boxBuilder';
import { CreateSphere } from '@babylonjs/core/Meshes/Builders/sphereBuilder';
import '@babylonjs/core/Meshes/instancedMesh';
import { Scene } from '@babylonjs/core/scene';
import { Document } from 'zu_gui/engine/document';
import type { TextElement } from 'zu_gui/engine/element';
import { Composer } from 'zu_utils/render/compose';
import { onGLReset } from 'zu_utils/render/gl_state';
import { pack, stickers } from './atlas';
import { build, prepare } from './page';

const WIDTH = 300;
const HEIGHT = 400;
const canvas = document.querySelector('canvas')!;
canvas.width = WIDTH;
canvas.height = HEIGHT;
const gl = canvas.getContext('webgl', { alpha: false, stencil: true, antialias: false, preserveDrawingBuffer: true })!;

/** Opens a 3D scene with instances, a texture that can be uploaded again, a depth test and culling. */
async function school() {
    const engine = new Engine(gl as unknown as WebGL2RenderingContext, false, { disableWebGL2Support: true });
    onGLReset(() => engine.wipeCaches(true));
    const scene = new Scene(engine);
    new ArcRotateCamera('camera', -1, 1, 8, Vector3.Zero(), scene);
    new HemisphericLight('light', new Vector3(0.3, 1, 0), scene);
    const box = CreateBox('box', { size: 2 }, scene);
    const ball = CreateSphere('ball', { diameter: 2 }, scene);
    ball.position.x = 1.5;
    for (let i = 0; i < 4; i++) ball.createInstance(`ball${i}`).position.set(i - 2, 1.6, 0);
    const texture = new DynamicTexture('texture', 64, scene);
    const material = new StandardMaterial('material', scene);
    material.diffuseTexture = texture;
    box.material = material;
    const paint = () => {
        const context = texture.getContext();
        context.fillStyle = '#f80';
        context.fillRect(0, 0, 64, 64);
        texture.update();
    };
    paint();
    await scene.whenReadyAsync();
    return { render: () => scene.render(), paint };
}

function read(frame: WebGLFramebuffer | null, width: number, height: number) {
    const bytes = new Uint8Array(width * height * 4);
    gl.bindFramebuffer(gl.FRAMEBUFFER, frame);
    gl.readPixels(0, 0, width, height, gl.RGBA, gl.UNSIGNED_BYTE, bytes);
    gl.bindFramebuffer(gl.FRAMEBUFFER, null);
    return bytes;
}

const changed = (a: Uint8Array, b: Uint8Array) => a.reduce((sum, value, i) => sum + (value === b[i] ? 0 : 1), 0);

/**
 * Draws some frames of the 3D scene with the GUI over it. `covered` and `left` count the colour values that differ from
 * the scene alone: while the GUI is shown, and after it was hidden.
 */
async function play() {
    const { render, paint } = await school();
    for (let i = 0; i < 3; i++) render();
    const alone = read(null, WIDTH, HEIGHT);

    const screen = new Document(WIDTH, HEIGHT, gl);
    const composer = new Composer(gl, WIDTH, HEIGHT);
    const target = composer.createRenderTarget(WIDTH, HEIGHT);
    screen.bindRenderTarget(target.fbo);
    composer.add(target);
    screen.addFontFace('Title', 'Title');

    const labels = new Document(128, 64, screen.renderEngine, {
        class_sheet: screen.getClassSheet(),
        font_sheet: screen.getFontSheet(),
    });
    const sign = composer.createRenderTarget(128, 64);
    labels.bindRenderTarget(sign.fbo);
    const label = build(labels, labels.body, [
        'span',
        { fontFamily: 'Title', fontSize: '40px', color: '#ff0000' },
        '1',
    ]);

    const clock = build(screen, screen.body, ['span', { fontFamily: 'Title', fontSize: '60px', color: '#ffffff' }, '']);
    const tilted = { width: '80px', height: '80px', overflow: 'hidden', transform: 'rotate(30deg)' };
    build(screen, screen.body, [
        'div',
        tilted,
        ['div', { width: '200px', height: '60px', backgroundColor: '#00ff00' }],
    ]);
    const frame = () => {
        labels.render();
        render();
        screen.render();
        composer.render();
    };
    for (let i = 0; i < 5; i++) {
        (clock as TextElement).nodeValue = `09:4${i}`;
        (label as TextElement).nodeValue = `${i}`;
        if (i === 2) {
            pack(screen, 'late.png', stickers(['a'], 60, 10), 64);
            build(screen, screen.body, ['div', { width: '60px', height: '60px', backgroundImage: 'late.png' }]);
        }
        paint();
        frame();
    }
    const covered = changed(read(null, WIDTH, HEIGHT), alone);
    const signed = read(sign.fbo, 128, 64).reduce((sum, value, i) => sum + (i % 4 === 0 && value > 200 ? 1 : 0), 0);

    // With the GUI hidden, the frame must be identical to `alone`.
    screen.body.display = false;
    frame();
    return { covered, signed, left: changed(read(null, WIDTH, HEIGHT), alone), error: gl.getError() };
}

await prepare();
export const tools = { play };
Object.assign(window, { tools, ready: true });
