/*
 * Holds the pictures that the drawing tests render, as functions by name. Each call opens a
 * document on the canvas that is in the page at that moment, builds elements from `Node` lists,
 * renders once and returns the document, so pixels and WebGL errors can be read right afterwards.
 * `page` gives the small scenes a common layout and atlas, while `exact` and `main` set up
 * documents of their own.
 */
import { pack, stickers } from './atlas';
import { faces, icons, mainScreen } from './main_screen';
import { build, type Node, open } from './page';

const paper = { r: 1, g: 0.98, b: 0.94, a: 1 };
const text = (content: string, styles: Record<string, string> = {}): Node => [
    'span',
    { fontFamily: 'Body', fontSize: '26px', color: '#5c3a21', ...styles },
    content,
];
/**
 * Given styles replace the defaults. An unchanged box takes 124 × 94 px with its margins, so four
 * fit in a row of `page`.
 */
const box = (styles: Record<string, string>, ...content: Node[]): Node => [
    'div',
    { width: '100px', height: '70px', margin: '12px', ...styles },
    ...content,
];

/** Opens a document of 600 × 400 with the nodes in rows. The atlas "atlas.png" contains one sticker. */
function page(nodes: Node[], scale = 1, options = {}) {
    // `scale` changes the canvas, not the layout: 1.3 gives 780 × 520 pixels, and 0.5 together
    // with `isRotate` gives 200 × 300.
    const document = open(600, 400, scale, options);
    document.setClearColor(paper);
    // The atlas must be registered before elements that name it are rendered. The sticker just
    // fits, as 4 + 120 + 4 = 128, so the whole atlas shows it with an empty edge of 4 px.
    pack(document, 'atlas.png', stickers(['sticker'], 120, 36), 128);
    build(document, document.body, ['div', { width: '100%', flexWrap: 'wrap', padding: '10px' }, ...nodes]);
    document.render();
    return document;
}

const sentence = '招揽8个学生，欢迎来到学校。The bell rings at 09:42 （不要把标点放在行首）。';
const sticker = { backgroundImage: 'atlas.png' };
/**
 * 40% of 128 px is 51.2 px, more than the gap of 4 px plus the corner radius of 36 px, so the
 * rounding stays inside the corner pieces.
 */
const frame = { borderImageSource: 'atlas.png', borderImageSlice: '40% 40% 40% 40% fill' };
const stripes = 'linear-gradient(90deg,#ff0000 0%,#ffff00 30%,#00ff00 60%,#0000ff 100%)';

export const scenes = {
    text: () =>
        page([
            text(sentence, { width: '280px' }),
            text(sentence, { width: '270px', textAlign: 'justify', marginLeft: '20px', lineHeight: '40px' }),
            text('居中 center', { width: '280px', textAlign: 'center', letterSpacing: '4px' }),
            text('靠右 right', { width: '270px', textAlign: 'right', marginLeft: '20px', fontStyle: 'italic' }),
            text('描边 +20', { fontFamily: 'Title', fontSize: '44px', color: '#ffe06a', textStroke: '14px #8a4a10' }),
            text('阴影', { fontSize: '44px', marginLeft: '20px', textShadow: '#d9431f 3px 4px 0px' }),
            text('柔影', { fontSize: '44px', marginLeft: '20px', textShadow: '#3e9fe9 0px 4px 6px' }),
            text('渐变文字', { fontFamily: 'Title', fontSize: '44px', marginLeft: '20px', textGradient: stripes }),
            text('第一行\n第二行', { whiteSpace: 'pre', width: '280px', textIndent: '40px' }),
        ]),

    boxes: () =>
        page([
            box({ backgroundColor: '#4fbb45' }),
            box({ backgroundColor: '#4fbb45', borderRadius: '20px' }),
            box({ backgroundColor: '#4fbb45', borderRadius: '60px', border: '6px #25742b' }),
            box({ border: '6px #25742b' }),
            box({ background: stripes, borderRadius: '35px' }),
            box({ background: 'linear-gradient(135deg,#ffe06a,#d98410)', transform: 'rotate(15deg)' }),
            box({ backgroundColor: '#fffdf6', boxShadow: '#000000 0px 6px 20px 0px' }),
            box({ backgroundColor: '#fffdf6', borderRadius: '20px', boxShadow: '#5c3a2160 0px 8px 0px 0px' }),
            box({ backgroundColor: '#d9431f', opacity: '0.5' }, box({ backgroundColor: '#3e9fe9', margin: '20px' })),
            box({ backgroundColor: '#9474dc', transform: 'scale(0.7)', borderRadius: '12px' }),
        ]),

    // The only sticker has hue 0, a red, so turning the hue by 120 makes it green. The clip of 0%
    // 50% 50% 0% keeps the upper left quarter of the atlas.
    pictures: () =>
        page([
            box(sticker),
            box({ ...sticker, objectFit: 'contain' }),
            box({ ...sticker, objectFit: 'cover' }),
            box({ ...sticker, imageClip: '0% 50% 50% 0%' }),
            box({ ...sticker, borderRadius: '35px' }),
            box({ ...sticker, filter: 'hsi(120,0,0)' }),
            box({ ...sticker, filter: 'hsi(0,-100,0)' }),
            box({ ...sticker, filter: 'hsi(0,-100,-20)' }),
            box({ ...frame, width: '220px' }),
            box({ ...frame, width: '220px', borderWidth: '20px', borderImageRepeat: 'round' }),
            box({ ...frame, width: '220px', height: '100px', borderImageRepeat: 'repeat', borderWidth: '12px' }),
        ]),

    clips: () => {
        // The sticker crosses the left and top edges by 20 px, and four glyphs of 40 px starting
        // at 30 px run past the right edge at 150 px. The same nodes can serve each room because
        // `build` creates new elements from them.
        const inside: Node[] = [
            box({ ...sticker, width: '160px', height: '110px', margin: '-20px 0px 0px -20px' }),
            text('剪切文字', {
                position: 'absolute',
                left: '30px',
                top: '50px',
                fontSize: '40px',
                whiteSpace: 'nowrap',
            }),
        ];
        const room = {
            width: '150px',
            height: '100px',
            margin: '20px',
            backgroundColor: '#e2dbcf',
            overflow: 'hidden',
        };
        return page([
            box(room, ...inside),
            box({ ...room, transform: 'rotate(20deg)' }, ...inside),
            box({ ...room, transform: 'rotate(90deg)' }, ...inside),
            box(
                { ...room, transform: 'rotate(-15deg)' },
                box({ ...room, transform: 'rotate(30deg)', backgroundColor: '#7fd0fb' }, ...inside),
            ),
            box({ ...room, opacity: '0.4' }, ...inside),
        ]);
    },

    /** Elements with group opacity: their parts don't show through each other. */
    fades: () => {
        const panel = {
            width: '240px',
            height: '300px',
            borderRadius: '40px',
            backgroundColor: '#fffdf6',
            padding: '20px',
        };
        // The blue box is pulled up over this one by its margin of -40px. With group opacity the
        // overlap must show no red through the blue.
        const red: Node = ['div', { width: '120px', height: '80px', backgroundColor: '#f26649' }];
        return page([
            box(
                { ...panel, opacity: '0.5', flexDirection: 'column', border: '6px #5c3a21' },
                text('标题', { fontFamily: 'Title', fontSize: '50px', color: '#ffffff', textStroke: '12px #25742b' }),
                red,
                box({ backgroundColor: '#3e9fe9', marginTop: '-40px' }, text('蓝色')),
            ),
            text('+126', {
                ...{ fontFamily: 'Title', fontSize: '80px', color: '#ffe06a', textStroke: '18px #8a4a10' },
                ...{ opacity: '0.6', marginLeft: '30px' },
            }),
        ]);
    },

    /** A screen that is rotated by 90 degrees. */
    turned: () =>
        page([box(sticker), text('转过来的屏幕', { fontSize: '40px' }), box({ backgroundColor: '#4fbb45' })], 0.5, {
            isRotate: true,
        }),

    /** A fractional scale, as on many phones. */
    fine: () => page([text(sentence, { width: '500px' }), box({ ...frame, width: '220px' }), box(sticker)], 1.3),

    /** Shapes whose exact colours are known. */
    exact: () => {
        const document = open(400, 300);
        document.setClearColor({ r: 1, g: 1, b: 1, a: 1 });
        const at = (left: number, top: number, width: number, height: number, styles: Record<string, string>) =>
            build(document, document.body, [
                'div',
                {
                    position: 'absolute',
                    left: `${left}px`,
                    top: `${top}px`,
                    width: `${width}px`,
                    height: `${height}px`,
                    ...styles,
                },
            ]);
        // The box has no fill, so the test reads the bare shadow: full in the middle, half on an
        // edge, and a quarter at a corner, where two edges halve it.
        at(50, 50, 100, 100, { boxShadow: '#000000 0px 0px 20px 0px' });
        const filters = ['hsi(120,0,0)', 'hsi(0,0,100)', 'hsi(0,0,-100)', 'hsi(0,-100,0)', 'hsi(0,0,0)'];
        // The squares start at x = 200, 230, 260, 290 and 320, and the test samples their middles.
        for (const [i, filter] of filters.entries()) {
            at(200 + i * 30, 50, 30, 30, { backgroundColor: '#ff0000', filter });
        }
        at(200, 100, 30, 30, { backgroundColor: '#00ff00', opacity: '0.5' });
        const square = (styles: Record<string, string>, ...content: Node[]): Node => [
            'div',
            { width: '30px', height: '30px', ...styles },
            ...content,
        ];
        // Green hides the red within the group, so at half opacity over blue it gives 0, 127, 127,
        // and that at half opacity over white gives 127, 191, 191. Blending each element by itself
        // would let red through.
        const inner = square({ backgroundColor: '#ff0000', opacity: '0.5' }, square({ backgroundColor: '#00ff00' }));
        build(document, at(300, 100, 30, 30, {}), square({ backgroundColor: '#0000ff', opacity: '0.5' }, inner));
        // The view covers the pixels 250 to 269 across and 100 to 119 down. The test reads the
        // last pixel inside and its neighbours outside, so moving it by one pixel breaks the test.
        const view = at(250, 100, 20, 20, { overflow: 'hidden' });
        build(document, view, ['div', { width: '90px', height: '90px', backgroundColor: '#0000ff' }]);
        // `blur` compares the area from row 200 on with the same glyph drawn by the browser, so
        // font, size, colour and place must agree with the values there.
        build(document, document.body, [
            'span',
            {
                position: 'absolute',
                left: '10px',
                top: '200px',
                fontFamily: 'Title',
                fontSize: '40px',
                color: '#000000',
            },
            '校',
        ]);
        document.render();
        return document;
    },

    main: () => {
        const document = open(1024, 1920, 0.5);
        document.setClearColor({ r: 0.66, g: 0.87, b: 0.55, a: 1 });
        // Names must differ between the two lists, because a later entry of the map replaces an
        // earlier one.
        const pictures = new Map([...stickers(faces, 120, 22), ...stickers(icons, 148, 50)]);
        mainScreen(document, pack(document, 'atlas.png', pictures));
        document.render();
        return document;
    },
};

/**
 * `show` accepts a new scene at once, but it is compared with a reference image only when its name
 * is also in the list of the drawing test.
 */
export type Scene = keyof typeof scenes;
