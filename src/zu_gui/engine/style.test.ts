/*
 * Checks how textual styles become commands for the GUI library, and what happens to a style once
 * its element is gone. The first tests record commands through `sent`, which wraps the `send`
 * method of a single element. The later ones apply styles to real nodes and read back the
 * resulting boxes, clips and listeners. Every test gets a fresh document, so no node or style
 * value carries over through it.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { getAtomnumber } from 'zu_utils/wasm/atom';
import { AnimationControl } from './animation';
import { AnimeTools } from './animation_tools';
import type { Document } from './document';
import { gui } from './gui_lib';
import type { StyleCommand } from './gui_style';
import { add, stage } from './stage.fixture';
import { Style } from './style';
import { AnimationCmd } from './tools';

let document: Document;
beforeEach(() => {
    // Must come before `stage()`, which silences `console.warn` anew; in the reverse order the
    // warnings would be printed.
    vi.restoreAllMocks();
    document = stage();
});

/** Returns the commands that the styles send, without the ids of document and node. */
function sent(tag: string, ...styles: [name: string, value: unknown][]) {
    const element = add(document, {}, document.body, tag);
    const commands: unknown[][] = [];
    // Bound before the method is replaced, so that the wrapper reaches the original and doesn't
    // call itself. Commands are recorded and still carried out, which matters for styles that
    // depend on earlier ones.
    const send = element.style.send.bind(element.style);
    element.style.send = (command: StyleCommand, ...args: unknown[]) => {
        commands.push([command, ...args]);
        send(command, ...args);
    };
    for (const [name, value] of styles) document.applyStyle(element.style, name, value);
    return commands;
}

/**
 * Stands for removing a property. The rows below show that the reset differs: a position becomes
 * NaN, a border 0, and the opacity sends nothing.
 */
const absent = undefined;

// Each row holds a style, its value and the exact commands in order; an empty list means that
// nothing may be sent. A margin of '0 auto' takes four commands since its sides differ, while
// '5px' needs one. Colours arrive as shares, so '#fc0' becomes 1, 0.8, 0, and the last percentage
// of `imageClip` arrives first.
it.each<[name: string, value: unknown, commands: unknown[][]]>([
    ['width', '50%', [['set_width_percent', 0.5]]],
    ['width', 'auto', [['set_width_auto']]],
    ['minWidth', 'auto', []],
    ['margin', '5px', [['set_margin', 8, 5]]],
    [
        'margin',
        '0 auto',
        [
            ['set_margin', 1, 0],
            ['set_margin_auto', 2],
            ['set_margin', 3, 0],
            ['set_margin_auto', 0],
        ],
    ],
    ['top', absent, [['set_position', 1, Number.NaN]]],
    ['borderWidth', absent, [['set_border', 8, 0]]],
    ['opacity', absent, []],
    ['display', absent, [['set_display', 0]]],
    ['boxShadow', '#fc0 1px 2px 10px 3px', [['set_box_shadow', 1, 2, 10, 3, 1, 0.8, 0, 1]]],
    ['background', 'radial-gradient(circle, #fff, #000)', []],
    ['filter', 'hsi(10,10,10)', [['set_filter_hsi', 10, 10, 10]]],
    ['imageClip', '50% 50% 100% 25%', [['set_image_clip', 0.25, 0.5, 0.5, 1]]],
    ['borderImageSource', 'url(a.png)', [['set_border_image', getAtomnumber('a.png')]]],
    ['borderImage', 'a.png 30', []],
    ['color', '#fc0', []],
])('%s: %s', (name, value, commands) => {
    expect(sent('div', [name, value])).toEqual(commands);
});

it('sends text properties from texts only', () => {
    // The same colour on a div sends nothing, as the last row of the table shows.
    expect(sent('span', ['color', '#fc0'])).toEqual([['set_text_rgba_color', 1, 0.8, 0, 1]]);
});

it('sends translations and rotations as differences, and undoes the old unit before a new one', () => {
    const steps = [
        ['translateX', '10px'],
        ['translateX', '30px'],
        ['rotate', '30deg'],
        ['rotate', '30deg'],
        ['rotate', '0'],
        ['translateX', '50%'],
    ] as [string, string][];
    // The second translation sends 30 - 10 = 20. Repeating the rotation makes no difference and
    // sends nothing, and returning to 0 sends -30. Before the percentage, the 30 pixels are taken
    // back, because the two units can't be subtracted from each other.
    expect(sent('div', ...steps)).toEqual([
        ['transform_translate_x', 10],
        ['transform_translate_x', 20],
        ['transform_rotate', 30],
        ['transform_rotate', -30],
        ['transform_translate_x', -30],
        ['transform_translate_x_percent', 0.5],
    ]);
});

it('uses the last function of each kind in a transform', () => {
    // With the origin in the corner, scaling changes the width but leaves x and y to the
    // translation.
    const element = add(document, { width: '100px', height: '50px', transformOrigin: '0px 0px' });
    const place = (text: string) => {
        document.applyStyle(element.style, 'transform', text);
        const { x, y, width } = element.getBoundingClientRect();
        return [x, y, width];
    };
    expect(place('translate(10px,20px) scale(2)')).toEqual([10, 20, 200]);
    // Both functions are translations, so the later one replaces the earlier and x is 0. The scale
    // of the previous transform is gone too.
    expect(place('translateX(10px) translateY(20px)')).toEqual([0, 20, 100]);
    // Percentages refer to the element's own width: half of 100 is 50.
    expect(place('translate(50%,0)')).toEqual([50, 0, 100]);
});

it('shows one cell of an image that contains many', () => {
    const element = add(document, { width: '400px', height: '200px' });
    element.setAttribute('cellWidth', '0.25');
    element.setAttribute('cellHeight', '0.5');
    element.setAttribute('cellId', 5);
    // A width of 0.25 gives four cells in a row, so cell 5 is in the second column of the second
    // row. The clip starts with top 0.5, right 0.5, bottom 1 and left 0.25.
    expect(element.style._imageClip).toEqual([0.5, 0.5, 1, 0.25, 1]);
    element.setAttribute('cellWidth', 100);
    element.setAttribute('cellHeight', 100);
    // Sizes of 100 in a box of 400 by 200 are the same shares, 0.25 and 0.5.
    expect(element.style._imageClip).toEqual([0.5, 0.5, 1, 0.25, 1]);
});

it('is reset when it is released, and can be reused like a new one', () => {
    const first = add(document, { translateX: '10px', imageClip: '50%' });
    const { style } = first;
    const listener = vi.fn();
    style.addAnimListener('fall', 'end', listener);
    style.addAnimation(AnimeTools.initRuntimeAnimation(new AnimationCmd('fall'), { name: 'fall', attrs: [] }));
    const { animeMap } = AnimationControl;
    expect(animeMap.has(first)).toBe(true);
    style.removeCall();
    expect([animeMap.has(first), style._imageClip]).toEqual([false, undefined]);
    // Puts the style into the pool by hand, so that the next element receives this very object.
    Style.recycleList.push(style);
    const second = add(document, { translateX: '10px' });
    expect(second.style).toBe(style);
    // Translations are sent as differences: had the style remembered its old 10px, the second
    // element would get 0 and stay at x 0. The first keeps its place, so the release doesn't move
    // its node.
    expect([first, second].map((element) => element.getBoundingClientRect().x)).toEqual([10, 10]);
    // The listener belonged to the first element and must not react to the same animation name on
    // the second.
    style.animEnd('fall', second);
    expect(listener).not.toHaveBeenCalled();
});

it('ignores styles of a destroyed element and changes no other', () => {
    const gone = add(document);
    gone.remove();
    // Created after the removal, so it would reveal a write that lands on a node created later.
    const next = add(document, { width: '10px' });
    document.applyStyle(gone.style, 'width', '99px');
    expect(next.width).toBe(10);
    expect(gone.isDestroy).toBe(true);
    // Styles of a destroyed element are ignored, but reading its size throws.
    expect(() => gone.width).toThrow(`node is not exist!!${gone.uniqueID}`);
    expect(gui.node_is_exist(document.uniqueID, gone.uniqueID)).toBe(false);
});
