/*
 * Tests documents and their elements without a browser window, from the conversion of coordinates
 * and the order of frame calls to the lifetime of elements, canvases and images, scrolling and
 * classes. Each test gets a document from stage, fills it with add or addText, and compares
 * positions, sizes or recorded calls. Work that is put off until a frame, such as cleaning up
 * after a removal, needs a call of render before it can be checked.
 */
import { headlessUploader } from 'engine/gui/engine';
import { afterEach, expect, it, vi } from 'vitest';
import { RES_IMAGE } from 'zu_utils/res/kinds';
import { register } from 'zu_utils/res/res_mgr';
import { murmurhash3_32s } from 'zu_utils/util/hash';
import type { CanvasElement } from './canvas';
import { encodeClassSheet, encodeStyle } from './class_file';
import { Document } from './document';
import { add, addText, at, stage } from './stage.fixture';

afterEach(() => {
    // Spies would otherwise stay in place for the tests that follow.
    vi.restoreAllMocks();
});

it.each([false, true])('rotated %s, converts between layout units and CSS pixels', (isRotate) => {
    const options = { styleWidth: 500, styleHeight: 250, offsetX: 30, offsetY: 10, isRotate };
    const document = stage(options, 1000, 1000);
    const [x, y] = document.toScreenPoint(200, 400);
    // The factors are 500 / 1000 = 0.5 for x and 250 / 1000 = 0.25 for y. Unrotated, this gives
    // 200 * 0.5 + 30 = 130 and 400 * 0.25 + 10 = 110. Rotated, the layout y runs leftwards: 250 -
    // 400 * 0.25 + 30 = 180, and the layout x runs down: 200 * 0.5 + 10 = 110.
    expect([x, y]).toEqual(isRotate ? [250 - 100 + 30, 100 + 10] : [130, 110]);
    expect(document.fromScreenPoint(x, y)).toEqual([200, 400]);
});

it('finds elements in layout units at any pixel ratio', () => {
    const document = stage({ viewPortWidth: 2600, viewPortHeight: 2600 });
    const element = add(document, { ...at(100, 100, 50, 50), transform: 'rotate(90deg)' });
    document.layout();
    // A square that is turned by 90 degrees about its centre covers the same area, so the point
    // (110, 140) is still inside 100 to 150 on both axes.
    expect(document.eventMgr.lookupEleByPointer(110, 140)).toBe(element);
    expect(element.getBoundingClientRect()).toMatchObject({ x: 100, y: 100, width: 50, height: 50 });
});

it('runs a call once, and one that is added meanwhile with the next frame', () => {
    const document = stage();
    const calls: string[] = [];
    const late = () => calls.push('late');
    document.addFramCallBefore(() => {
        calls.push('first');
        document.addFramCallBefore(late);
    });
    document.addFramCallAfter(() => calls.push('after'));
    document.render();
    expect(calls).toEqual(['first', 'after']);
    // The call is already waiting from the first frame. Adding it again and removing it once must
    // leave no copy behind, which the two further frames show.
    document.addFramCallBefore(late);
    document.removeFramCallBefore(late);
    document.render();
    document.render();
    expect(calls).toEqual(['first', 'after']);
});

it('creates only known elements, and releases destroyed ones', () => {
    const document = stage();
    expect(document.createElement('p')).toBeUndefined();
    const list = add(document);
    const text = addText(document, '名', {}, list);
    const { length } = document.elementMap;
    list.remove();
    // Destroying the list also destroys the text in it, and a destroyed list takes no children.
    expect([text.isDestroy, list.appendChild(text), text.layer]).toEqual([true, undefined, 0]);
    // The list and the text were created last, so theirs are the last two entries. The array keeps
    // its length, because ids aren't reused.
    expect(document.elementMap.slice(length - 2)).toEqual([undefined, undefined]);
});

it('removes an element and attaches it again with its content', () => {
    const document = stage();
    const list = add(document);
    const text = addText(document, '名字', {}, list);
    // Unlike remove, this takes the list out of the tree without destroying it.
    list.delete();
    expect([list.isDestroy, list.layer]).toEqual([false, 0]);
    document.body.insertBefore(list, document.body.firstChild);
    expect(document.body.childNodes[0]).toBe(list);
    // Two characters of 16 each: the text came back with the list.
    expect(text.width).toBe(32);
});

it('destroys a canvas before its first frame, and its texture', () => {
    const document = stage();
    const failures = vi.spyOn(console, 'error').mockImplementation(() => {});
    const release = vi.spyOn(headlessUploader, 'release');
    // This canvas is destroyed while its first resize is still waiting, so the frame below has to
    // skip it.
    add(document, {}, document.body, 'canvas').remove();
    const drawn = add<CanvasElement>(document, {}, document.body, 'canvas');
    // Reading the texture allocates it at once, without a frame.
    expect(drawn.texture).toMatchObject({ availWidth: 300, width: 512 });
    drawn.remove();
    document.render();
    expect(failures).not.toHaveBeenCalled();
    // Only the second canvas ever had a texture, so two destroyed canvases lead to one release.
    expect(release).toHaveBeenCalledTimes(1);
});

it('keeps an image that is loaded in advance until the next frame, even if it exceeds the size of the cache', async () => {
    const image = { width: 8192, height: 8192 } as HTMLImageElement;
    register(
        RES_IMAGE,
        async () => image,
        undefined,
        () => 1,
        true,
    );
    const document = stage();
    await document.createGUITexture('large.png');
    const element = add(document, { ...at(0, 0, 10, 10), backgroundImage: 'large.png' });
    expect(document.isExistTextureRes('large.png')).toBe(true);
    document.render();
    // The reference from loading is given up after this frame. From now on, the element that shows
    // the image keeps it.
    expect(document.isExistTextureRes('large.png')).toBe(true);
    element.remove();
    document.render();
    // With the element gone, nothing refers to the image, and the cache drops it.
    expect(document.isExistTextureRes('large.png')).toBe(false);
});

it('draws into a canvas also after it has grown', () => {
    const document = stage();
    const renderbufferStorage = vi.fn();
    // Any other name gives a function that returns an empty object, so createFramebuffer and the
    // like return something defined, while the calls of renderbufferStorage are recorded.
    const gl = new Proxy({ renderbufferStorage } as Record<string | symbol, unknown>, {
        get: (own, name) => own[name] ?? (() => ({})),
    });
    Object.assign(document.renderEngine, { gl });
    const canvas = add<CanvasElement>(document, {}, document.body, 'canvas');
    expect(canvas.glContext.fbo).toBeDefined();
    canvas.setAttribute('width', '600');
    document.render();
    // The first size comes from reading glContext at 300 x 150, the second from the frame after
    // the width became 600, for which 1024 is the next power of two. The slice drops the target
    // and the format.
    expect(renderbufferStorage.mock.calls.map((call) => call.slice(2))).toEqual([
        [512, 256],
        [1024, 256],
    ]);
    canvas.removeAttribute('width');
    // Without the attribute, the default width applies again.
    expect(canvas.width).toBe(300);
});

it('scrolls a list back when its content shrinks', () => {
    const document = stage();
    const view = add(document, at(0, 0, 100, 100));
    const content = add(document, { width: '100px', height: '500px' }, view);
    view.setAttribute('scroll_path', 'y');
    view.scrollY = 400;
    document.render();
    // The content is 500 high in a view of 100, so 500 - 100 = 400 is the furthest position and
    // stays as it is.
    expect(view.scrollY).toBe(400);
    document.applyStyle(content.style, 'height', '250px');
    document.render();
    // The furthest position is now 250 - 100 = 150, so the frame pulls the view back, and the top
    // of the content lies at -150.
    expect(view.scrollY).toBe(150);
    expect(content.getBoundingClientRect().y).toBe(-150);
});

it('styles elements by class: later classes win, own styles override them, and dropped classes are undone', () => {
    const document = stage();
    const [a, b] = ['a', 'b'].map((name) => murmurhash3_32s(name, 0));
    const element = add(document, { marginTop: '7px' });
    element.className = [a, b];
    // A class sheet may be loaded after the elements that use it were created.
    document.registerDcss(
        encodeClassSheet([
            [a, { width: '10px', height: '10px', marginTop: '1px', transform: 'translateX(5px)' }],
            [b, { width: '20px' }],
        ]),
    );
    const box = () => {
        const { x, y, width, height } = element.getBoundingClientRect();
        return [x, y, width, height];
    };
    // The x comes from the transform of a, the y from the element's own margin instead of the 1px
    // of a, the width from b as the later class, and the height from a, since b sets none.
    expect(box()).toEqual([5, 7, 20, 10]);
    element.className = [b];
    // Without a, its transform and height are gone, while the element's own margin stays.
    expect(box()).toEqual([0, 7, 20, 0]);
    document.applyStyle(element.style, 'width', '30px');
    element.className = [a];
    // The element's own width of 30 wins over the 10 of a.
    expect(box()).toEqual([5, 7, 30, 10]);
    expect(() => encodeClassSheet([[a, { colour: 'red' }]])).toThrow('no class can set colour');
});

it('shares classes, fonts and default style with a second document', () => {
    const first = stage();
    first.sheet.setDefaultStyle(encodeStyle({ fontSize: '20px' }));
    first.registerDcss(encodeClassSheet([[1, { letterSpacing: '5px' }]]));
    const sheets = { class_sheet: first.getClassSheet(), font_sheet: first.getFontSheet() };
    const second = new Document(100, 100, first.renderEngine, sheets);
    const text = addText(second, '名');
    text.className = [1];
    // One character of 20 plus a letter spacing of 5, both of which were set in the first
    // document.
    expect(text.width).toBe(25);
});

it('joins classes that are added one by one', () => {
    const document = stage();
    document.registerDcss(
        encodeClassSheet([
            [1, { width: '10px' }],
            [2, { width: '20px' }],
        ]),
    );
    const element = add(document);
    const token = element.add_class_start();
    element.add_class(1, 0);
    element.add_class(2, 1);
    element.add_class_end(token);
    // Class 2 was added last, so its width wins.
    expect([element.width, element.className]).toEqual([20, [1, 2]]);
});
