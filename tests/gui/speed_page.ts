import type { Document } from 'zu_gui/engine/document';
import type { Element, TextElement } from 'zu_gui/engine/element';
import { Composer } from 'zu_utils/render/compose';
import { type Atlas, pack, stickers } from './atlas';
import { faces, icons, mainScreen } from './main_screen';
import { build, type Node, open, prepare } from './page';

const draws = { count: 0 };

/** Opens a document that draws into a texture, as in the game. */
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

let opened: ReturnType<typeof start>;

/** Opens a document and shows a loading screen until its progress bar is full, as the game does at its start. */
function begin() {
    opened = start(1);
    const { gui } = opened;
    const text = (content: string, size: string, stroke: string): Node => [
        'span',
        { fontFamily: 'Title', fontSize: size, color: '#ffffff', textStroke: stroke },
        content,
    ];
    const screen = build(gui, gui.body, [
        'div',
        { position: 'absolute', width: '100%', height: '100%', flexDirection: 'column', alignItems: 'center' },
        [
            'div',
            { width: '840px', height: '52px', borderRadius: '26px', backgroundColor: '#0f2e2a' },
            ['div', { height: '38px', background: 'linear-gradient(180deg,#ffe06a,#ffbd2b)' }],
        ],
        text('正在加载机智的学生们…', '38px', '10px #8a4a10'),
    ]);
    const fill = screen.firstChild!.firstChild!;
    for (let percent = 0; percent <= 100; percent += 10) {
        gui.applyStyle(fill.style, 'width', `${percent}%`);
        gui.render();
    }
    screen.remove();
    gui.render();
}

/** Draws the main screen for the first time. Returns the number of draw calls. */
function openMain() {
    mainScreen(opened.gui, opened.atlas);
    draws.count = 0;
    opened.gui.render();
    return draws.count;
}

/** Adds a long list of staff cards. Returns the element that moves when the list scrolls. */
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

let cases: Record<string, (frame: number) => void>;

/** Opens the main screen on a small canvas, which is drawn quickly even without a GPU. */
function beginGame() {
    opened = start(0.25);
    const { gui, atlas } = opened;
    const { buttons, clock } = mainScreen(gui, atlas);
    const list = staffList(gui, atlas);
    const name = (list.firstChild as Element).lastChild!.previousSibling as TextElement;
    const move = (element: Element, y: number) => gui.applyStyle(element.style, 'translateY', `${y}px`);
    cases = {
        'nothing changed': () => {},
        'one node moves': (frame) => move(buttons[2], frame % 9),
        'one text': (frame) => {
            (clock as TextElement).nodeValue = `09:4${frame % 10}`;
        },
        'one text that moves its neighbours': (frame) => {
            name.nodeValue = String(10 ** (frame % 5));
        },
        'the list scrolls': (frame) => move(list, -(frame % 300) * 20),
    };
    return { nodes: gui.elementMap.length, cases: Object.keys(cases) };
}

async function play(name: string, frames: number) {
    for (let frame = 0; frame < frames; frame++) {
        cases[name](frame);
        opened.gui.render();
        if (frame % 50 === 49) await new Promise((done) => setTimeout(done));
    }
}

await prepare();
export const tools = { begin, openMain, beginGame, play };
Object.assign(window, { tools, ready: true });
