/*
 * Sets image styles in a document whose `isNew` is false and compares the commands sent to the GUI
 * engine with the expected ones. The tests build elements with `image`, which replaces the style's
 * `send` with a recorder, and then change sources, slices or cell attributes. They share two
 * variables: `document` is renewed before each test, and `commands` on each call of `image`.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { CombineImageMgr } from 'zu_gui/combine_image/combine';
import { RES_IMAGE } from 'zu_utils/res/kinds';
import { register } from 'zu_utils/res/res_mgr';
import { getAtomnumber } from 'zu_utils/wasm/atom';
import type { Document } from './document';
import type { ImageElement } from './element';
import { add, stage } from './stage.fixture';

/** One image of 30 x 40 at (10, 20), in a sheet of 1000 x 1000. */
const layout: Parameters<typeof CombineImageMgr.register>[1] = [[1000], [['ui/coin.png', 10, 20, 30, 40, 1]], []];
const sheet = getAtomnumber('ui/all.1.combine.png');

let document: Document;
let commands: unknown[][];

function image(styles: Record<string, string> = {}) {
    const element = add<ImageElement>(document, {}, document.body, 'img');
    commands = [];
    // Installed after the element is created, so commands sent during creation aren't recorded.
    // The closure reads `commands` at the time of sending, so an earlier element also writes to
    // the newest list.
    element.style.send = (...command) => commands.push(command);
    for (const [name, text] of Object.entries(styles)) document.applyStyle(element.style, name, text);
    return element;
}

beforeEach(() => {
    CombineImageMgr.combineCfg.clear();
    CombineImageMgr.register('ui/all.png.imgcfg', layout);
    document = stage();
    document.isNew = false;
});
afterEach(() => {
    vi.restoreAllMocks();
    vi.unstubAllGlobals();
});

it('shows an image from its sheet, as source, background and border image', () => {
    // Left, top, right and bottom as fractions of the sheet: 10, 20, 10 + 30 and 20 + 40, each
    // divided by 1000.
    const clip = ['set_image_clip', 0.01, 0.02, 0.04, 0.06];
    const element = image({ backgroundImage: 'ui/coin.png' });
    expect(commands).toEqual([['set_src', sheet], clip]);
    expect(element.style.imageDecs).toMatchObject({ srcWidth: 30, url: 'ui/all.1.combine.png' });
    image().src = 'ui/coin.png';
    expect(commands).toEqual([['set_src', sheet], clip]);
    // These slices are in pixels of the image, so they are sent when its size is known.
    image({ borderImageSlice: '10px 15px fill', borderImageSource: 'url(ui/coin.png)' });
    // Slices are divided by the image's own size, not the sheet's: 10 / 40 for top and bottom, 15
    // / 30 for right and left.
    expect(commands).toEqual([
        ['set_border_image', sheet],
        ['set_border_image_clip', 0.01, 0.02, 0.04, 0.06],
        ['set_border_image_slice', 0.25, 0.5, 0.25, 0.5, true],
    ]);
});

it('shows one cell of an image that contains many', () => {
    const element = image();
    for (const [name, value] of Object.entries({ cellWidth: 10, cellHeight: 20, cellId: 4 })) {
        element.setAttribute(name, value);
    }
    // Without a known image `setCell` returns false, so the attributes alone send nothing.
    expect(commands).toEqual([]);
    element.src = 'ui/coin.png';
    // Three cells of width 10 fit into 30, so cell 4 is in column 1 of row 1, at (10 + 10, 20 +
    // 20).
    expect(commands.at(-1)).toEqual(['set_image_clip', 0.02, 0.04, 0.03, 0.06]);
    element.setAttribute('cellId', 0);
    expect(commands.at(-1)).toEqual(['set_image_clip', 0.01, 0.02, 0.02, 0.04]);
});

it('uses the size of an image without a layout once it is loaded, unless another one is shown by then', async () => {
    const canvas = { getContext: () => ({ drawImage: () => {} }) };
    vi.stubGlobal('document', { createElement: () => ({ ...canvas }) });
    const picture = { width: 50, height: 64 } as HTMLImageElement;
    register(
        RES_IMAGE,
        async () => picture,
        undefined,
        () => 1,
        true,
    );
    const element = image({ backgroundImage: 'ui/alone.png' });
    expect(commands).toEqual([['set_src', getAtomnumber('ui/alone.png')]]);
    await vi.waitFor(() => expect(element.style.imageDecs).toMatchObject({ srcWidth: 50, width: 64, height: 64 }));
    expect(commands.at(-1)).toEqual(['set_image_clip', 0, 0, 50 / 64, 1]);

    const changed = image({ backgroundImage: 'ui/late.png' });
    changed.src = 'ui/coin.png';
    // Waits until the late image has been loaded; checking earlier would pass even if it could
    // still replace the coin.
    await vi.waitFor(() => expect(CombineImageMgr.getImageDecs('ui/late.png')).toBeDefined());
    expect(changed.style.imageDecs).toMatchObject({ srcWidth: 30 });
});
