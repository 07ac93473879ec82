/*
 * Checks how texts turn into atom numbers and back, and how the drawing, image and device helpers
 * behave with them. A fake 2D context records the drawing calls, so no real canvas is needed. The
 * tests share one module-level atom table, so a text stored by one test is still there for the
 * next; spies and stubbed globals are undone after each test.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { ZUSYS } from 'zu_sys/index';
import { atomTable, getAtom, getAtomnumber } from './atom';
import * as utils from './snippets/gui_engine/js/utils';

afterEach(() => {
    vi.unstubAllGlobals();
    vi.restoreAllMocks();
});

test('a text always has the same number, and an unknown number is rejected', () => {
    const number = getAtomnumber('ui/coin.png');
    expect([getAtomnumber('ui/coin.png'), getAtomnumber(number), getAtom(number)]).toEqual([
        number,
        number,
        [number, 'ui/coin.png'],
    ]);
    expect(utils.atomTable).toBe(atomTable);
    // No text is stored under 7, so the look-up throws instead of returning a pair without a text.
    expect(() => getAtom(7)).toThrow('找不到字符串！！！， hash:7');
});

/** Returns a fake 2D context and the list of its calls, each with the fill colour at that time. */
function paper() {
    const drawn: unknown[] = [];
    // Returns a `function`, not an arrow function, because `this` has to be the context, whose
    // fill colour is read at the time of the call.
    const note = (kind: string) =>
        function (this: { fillStyle: string; font: string }, ...args: unknown[]) {
            drawn.push([kind, ...args, this.fillStyle]);
            return { width: 12.5 };
        };
    const context = {
        ...{ font: '', fillStyle: '', strokeStyle: 'old', lineWidth: 1, textBaseline: '' },
        ...{ fillRect: note('rect'), fillText: note('fill'), strokeText: note('stroke'), measureText: note('measure') },
    };
    return { drawn, context: context as typeof context & CanvasRenderingContext2D };
}

test('glyphs are drawn green with a red outline on a blue background', () => {
    const { drawn, context } = paper();
    const canvas = { width: 0, height: 0 };
    utils.fillBackGround(canvas, context, 64, 32);
    // Stroke width 0 must leave the stroke style alone, hence 'old' below.
    utils.setFont(context, 300, 20, getAtomnumber('Title'), 0);
    expect([canvas, context.font, context.strokeStyle]).toEqual([
        { width: 64, height: 32 },
        'lighter 20px Title',
        'old',
    ]);
    utils.setFont(context, 900, 20, getAtomnumber('Title'), 5);
    utils.drawCharWithStroke(context, '校'.charCodeAt(0), 3, 4);
    // `String.fromCharCode` keeps the low 16 bits, so 65536 + 65 draws 'A'.
    utils.drawChar(context, 65536 + 65, 5, 6);
    expect(context).toMatchObject({
        font: 'bolder 20px Title',
        strokeStyle: '#f00',
        lineWidth: 5,
        textBaseline: 'top',
    });
    expect(utils.measureText(context, 65, 16, getAtomnumber('Body'))).toBe(12.5);
    expect(context.font).toBe('16px Body');
    expect(drawn).toEqual([
        ['rect', 0, 0, 64, 32, '#00f'],
        ['stroke', '校', 3, 4, '#0f0'],
        ['fill', '校', 3, 4, '#0f0'],
        ['fill', 'A', 5, 6, '#0f0'],
        ['measure', 'A', '#0f0'],
    ]);
    // Atom 0 has no text here, which doesn't matter: only the first word of the font is compared.
    const weights = [400, 700].map((weight) => {
        utils.setFont(context, weight, 1, 0, 0);
        return context.font.split(' ')[0];
    });
    expect(weights).toEqual(['normal', 'bold']);
});

test('calls back once a picture is loaded', () => {
    // Both loads get this same object, so `src` ends up as the path of the second one.
    const image = { width: 3, height: 4, src: '' } as HTMLImageElement;
    vi.spyOn(ZUSYS, 'createImage').mockReturnValue(image);
    const callback = vi.fn();
    const atom = getAtomnumber('ui/a.png');
    for (const source of ['ui/b.jpg', atom]) {
        utils.loadImage(source, callback);
        // Nothing is really loaded, so the test fires the event itself.
        image.onload!({} as Event);
    }
    expect([image.src, ...callback.mock.calls]).toEqual([
        'ui/a.png',
        [0, -1, 0, 'ui/b.jpg', 3, 4, image],
        [1, -1, 0, atom, 3, 4, image],
    ]);
});

test.each([
    ['Mozilla/5.0 (iPhone; CPU iPhone OS 16_0)', false],
    ['Mozilla/5.0 (Linux; Android 13)', true],
])('vertex arrays on %s: %s', (userAgent, isUsed) => {
    vi.stubGlobal('navigator', { userAgent });
    expect(utils.useVao()).toBe(isUsed);
});
