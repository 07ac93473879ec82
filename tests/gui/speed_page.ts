import type { Document } from 'zu_gui/engine/document';
import type { Element, TextElement } from 'zu_gui/engine/element';
import { Composer } from 'zu_utils/render/compose';
import { type Atlas, pack, stickers } from './atlas';
import { faces, icons, mainScreen } from './main_screen';
import { build, type Node, open, prepare } from './page';

const draws = { count: 0 };

/** A document that draws into a target of its own, as the game's does. */
function start(scale: number) {
    document.querySelector('canvas')!.replaceWith(document.createElement('canvas'));
    const gui = open(1024, 1920, scale);
    const gl = gui.renderEngine.gl!;
    const { width, height } = gl.canvas;
    gui.bindRenderTarget(new Composer(gl, width, height).createRenderTarget(width, height).fbo);
    const drawElements = gl.drawElements.bind(gl);
    gl.drawElements = (...args) => {
        draws.count++;
        drawElements(...args);
    };
    const atlas = pack(gui, 'atlas.png', new Map([...stickers(faces, 120, 22), ...stickers(icons, 148, 50)]));
    gui.render();
    gl.finish();
    return { gui, gl, atlas };
}

/** The first time that the main screen shows, glyphs included. */
function opening() {
    const { gui, atlas } = start(1);
    const from = performance.now();
    mainScreen(gui, atlas);
    draws.count = 0;
    gui.render();
    return { ms: performance.now() - from, draws: draws.count };
}

/** A scrolling list of staff cards, which makes the main screen 550 nodes large. */
function staffList(gui: Document, { path }: Atlas) {
    const picture: Node = ['div', { width: '110px', height: '110px', backgroundImage: path, imageClip: '0% 5% 5% 0%' }];
    const text = (content: string): Node => [
        'span',
        { fontFamily: 'Body', fontSize: '34px', color: '#5c3a21' },
        content,
    ];
    const button = { width: '150px', height: '106px', alignItems: 'center', justifyContent: 'center' };
    const card = (i: number): Node => [
        'div',
        {
            width: '100%',
            height: '200px',
            marginBottom: '16px',
            padding: '30px',
            alignItems: 'center',
            backgroundColor: '#fffaf0',
        },
        ...[picture, picture, text(`教师${i}`), text(`月薪：${i * 12}`), text('教学能力')],
        ['div', { ...button, backgroundColor: '#4fbb45', borderRadius: '20px' }, text('雇佣')],
    ];
    const place = { position: 'absolute', left: '40px', top: '300px', width: '944px', height: '1300px' };
    const view = build(gui, gui.body, ['div', { ...place, overflow: 'hidden' }]);
    return build(gui, view, [
        'div',
        { width: '100%', flexDirection: 'column' },
        ...Array.from({ length: 56 }, (_, i) => card(i)),
    ]);
}

/** Script time of a frame in ms: that of the quickest tenth of many blocks, as others use the machine too. */
async function frames(gui: Document, change: (frame: number) => void) {
    const gl = gui.renderEngine.gl!;
    const blocks: number[] = [];
    let frame = 0;
    for (let block = 0; block < 80; block++) {
        const from = performance.now();
        for (let i = 0; i < 25; i++) {
            change(frame++);
            gui.render();
        }
        blocks.push((performance.now() - from) / 25);
        gl.finish();
        await new Promise((done) => setTimeout(done));
    }
    // the first blocks run code that isn't compiled yet
    const sorted = blocks.slice(20).sort((a, b) => a - b);
    return sorted[Math.floor(sorted.length / 10)];
}

/** What a frame costs while the game runs. A small canvas keeps the software's painting out of the way. */
async function running() {
    const { gui, atlas } = start(0.25);
    const { buttons, clock } = mainScreen(gui, atlas);
    const list = staffList(gui, atlas);
    gui.dirtyDebug = true;
    const name = (list.firstChild as Element).lastChild!.previousSibling as TextElement;
    const move = (element: Element, y: number) => gui.applyStyle(element.style, 'translateY', `${y}px`);
    const cases: Record<string, (frame: number) => void> = {
        'nothing changed': () => {},
        'one node moves': (frame) => move(buttons[2], frame % 9),
        'one text': (frame) => {
            (clock as TextElement).nodeValue = `09:4${frame % 10}`;
        },
        'one text of another width': (frame) => {
            name.nodeValue = String(10 ** (frame % 5));
        },
        'the list scrolls': (frame) => move(list, -(frame % 300) * 20),
    };
    const figures: Record<string, number> = { nodes: gui.elementMap.length };
    for (const [label, change] of Object.entries(cases)) figures[label] = await frames(gui, change);
    return figures;
}

await prepare();
export const tools = { opening, running };
Object.assign(window, { tools, ready: true });
