import { build, open, prepare } from './page';
import { type Scene, scenes } from './scenes';

const canvas = () => document.querySelector('canvas')!;

/** Draws a scene on a new canvas, and so with a fresh WebGL context. Returns the WebGL error code. */
function show(name: Scene) {
    canvas().replaceWith(document.createElement('canvas'));
    const { gl } = scenes[name]().renderEngine;
    return gl!.getError();
}

function pixelsOf(source: HTMLCanvasElement | HTMLImageElement) {
    const { width, height } = source;
    const copy = Object.assign(document.createElement('canvas'), { width, height });
    const context = copy.getContext('2d')!;
    context.drawImage(source, 0, 0);
    return context.getImageData(0, 0, width, height);
}

/** Returns the share of pixels that clearly differ from the reference picture. */
async function differ(address: string) {
    const reference = new Image();
    reference.src = address;
    await reference.decode();
    const a = pixelsOf(canvas());
    const b = pixelsOf(reference);
    if (a.width !== b.width || a.height !== b.height) return 1;
    let far = 0;
    for (let i = 0; i < a.data.length; i += 4) {
        const distance = [0, 1, 2].reduce((sum, k) => sum + Math.abs(a.data[i + k] - b.data[i + k]), 0);
        if (distance > 60) far++;
    }
    return far / (a.width * a.height);
}

/** Returns red, green and blue at points of the canvas, counted from its upper left corner. */
function colorsAt(places: [x: number, y: number][]) {
    const { data, width } = pixelsOf(canvas());
    return places.map(([x, y]) => Array.from(data.slice((y * width + x) * 4, (y * width + x) * 4 + 3)));
}

/** Returns the largest difference between a glyph of the scene "exact" and the same one drawn by the browser. */
function blur() {
    const size = 60;
    const own = Object.assign(document.createElement('canvas'), { width: size, height: size });
    const context = own.getContext('2d')!;
    context.fillStyle = '#fff';
    context.fillRect(0, 0, size, size);
    context.fillStyle = '#000';
    context.font = '40px Title';
    context.fillText('校', 10, 39);
    const page = pixelsOf(own).data;
    const { data, width } = pixelsOf(canvas());
    let max = 0;
    for (let y = 0; y < size; y++) {
        for (let x = 0; x < size; x++) {
            max = Math.max(max, Math.abs(page[(y * size + x) * 4] - data[((y + 200) * width + x) * 4]));
        }
    }
    return max;
}

/** Draws a text before its font has loaded. Returns the share of colour values that clearly change afterwards. */
async function lateFont() {
    canvas().replaceWith(document.createElement('canvas'));
    const gui = open(200, 100);
    gui.setClearColor({ r: 1, g: 1, b: 1, a: 1 });
    gui.addFontFace('Late', 'Late');
    const look = { fontFamily: 'Late', fontSize: '60px', color: '#000000' };
    build(gui, gui.body, ['span', look, '校']);
    gui.render();
    const before = pixelsOf(canvas()).data;
    const font = new FontFace('Late', 'url(/content/fonts/title.woff2)', { weight: '100 900' });
    const arrived = new Promise((done) => document.fonts.addEventListener('loadingdone', done, { once: true }));
    document.fonts.add(font);
    await font.load();
    await arrived;
    gui.render();
    const after = pixelsOf(canvas()).data;
    return before.filter((value, i) => Math.abs(value - after[i]) > 100).length / before.length;
}

await prepare();
export const tools = { show, differ, colorsAt, blur, lateFont, picture: () => canvas().toDataURL() };
Object.assign(window, { tools, ready: true });
