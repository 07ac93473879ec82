/*
 * Follows styles from text to element: parsing a sheet, looking up classes through parent widgets,
 * comparing and merging style objects, and telling the styles of a placing node from those of the
 * widget's own template. The tests of plain functions pass simple objects, while the last two show
 * widgets on a stage that is shared by the whole suite.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { VNode } from './node';
import {
    mergeDiffStyle,
    mergeDiffStyle1,
    patchElementClasses,
    patchElementEvents,
    setAttStyle,
    setWidgetDiffStyle,
} from './painter';
import { getRealNode } from './real_node';
import { define, Stage } from './stage.fixture';
import { calcClazz, difference, differenceStyle, filteStyle, parse, readClazz } from './style';
import type { Widget } from './widget';

let stage: Stage;

beforeAll(async () => {
    // The stubbed body has the style names that this browser is taken to know; `colour` isn't
    // among them and gets dropped by the parser. The stub is in place before the stage opens.
    const style = { color: '', backgroundColor: '', backgroundImage: '', webkitboxReflect: '' };
    vi.stubGlobal('document', { body: { style } });
    stage = await Stage.open();
    define('ui-page-inner', '<div style="width: 10px; height: 20px"></div>');
    define(
        'ui-page-outer',
        '<div><inner$ style="width: 30px; background-image: ./a.png; left: {{it.x}}px"></inner$></div>',
    );
});
afterAll(() => {
    vi.unstubAllGlobals();
});

test('a style sheet of the page is parsed to its classes', () => {
    const text = `
        /* .old { color: red } */
        .title, .title b, .card { color: #fff; colour: red }
        .card { background-color: rgba(0, 0, 0, 0.5); background-image: url("../img/a.png") }
        .data { background-image: url(data:image/png;base64,AA==) }
        .glass { box-Reflect: below }
    `;
    // `.title b` adds nothing, because only a selector that is a single class counts. The two
    // blocks of `card` are merged, `../img` is resolved from `ui/page/`, and the semicolon inside
    // the brackets of `url` doesn't end the declaration.
    expect(parse(text, 'ui/page/')).toEqual({
        title: { color: '#fff' },
        card: { color: '#fff', backgroundColor: 'rgba(0, 0, 0, 0.5)', backgroundImage: 'url(ui/img/a.png)' },
        data: { backgroundImage: 'url(data:image/png;base64,AA==)' },
        glass: {},
    });
});

test('later classes win, and each comes from the nearest sheet that has it', () => {
    const sheets: Record<string, object> = { own: { a: { x: 1, y: 1 } }, above: { a: { x: 9 }, b: { y: 2 } } };
    const widget = (name: string, around?: object) =>
        ({ getSheet: () => sheets[name], parentNode: { widget: around } }) as unknown as Widget;
    // Class `a` is found in `own`, so the x of 9 in `above` is never used. Class `b` is missing
    // there and comes from the parent; its y of 2 then replaces the 1 from `a`.
    expect(readClazz(widget('own', widget('above')), 'a b none')).toEqual({ x: 1, y: 2 });
    expect(calcClazz('', () => ({ x: 1 }))).toEqual({});
});

test('styles are compared by their content', () => {
    const style = { same: 1, list: [1, 2], other: 3 };
    const before = { same: 1, list: [1, 2], other: 4, gone: 5 };
    // The two lists are equal but separate arrays: `difference` compares by identity and reports
    // the list, `differenceStyle` compares hashes and doesn't. A property that is only in `before`
    // isn't reported by either.
    expect([difference(style, before), differenceStyle(style, before)]).toEqual([
        { list: [1, 2], other: 3 },
        { other: 3 },
    ]);
    // Only the presence of a key matters here, so `other` is dropped although its value differs.
    expect(filteStyle(style, { other: 0 })).toEqual({ same: 1, list: [1, 2] });
    expect([mergeDiffStyle(style, { same: undefined, more: 6 }), style.same]).toEqual([
        { list: [1, 2], other: 3, more: 6 },
        1,
    ]);
    // This variant changes and returns the object it is given, unlike the copy above.
    expect(mergeDiffStyle1(style, { same: null })).toBe(style);
});

test('the style of a node that places a widget is separate from what the widget adds', () => {
    const outer = stage.show('ui-page-outer', { x: 5 });
    const place = outer.children[0].parentNode as VNode;
    expect(setAttStyle(place)).toMatchObject({ width: [0, 30], backgroundImage: 'ui/page/a.png' });
    // Both templates set a width. It belongs to the placing node, so only the height is left as
    // the widget's own.
    expect(setWidgetDiffStyle(place)).toEqual({ height: [0, 20] });
    outer.setProps({ x: 6 });
    outer.paint();
    expect(setWidgetDiffStyle(place)).toEqual({ height: [0, 20] });
});

test('classes and events can be given to an element by hand', () => {
    const widget = stage.show('ui-page-inner');
    const node = widget.tree!;
    const element = getRealNode(node)!;
    const token = element.add_class_start();
    // Counting goes on from the given 2: the number 7 takes one place, `a` and `b` take two, which
    // makes 5.
    expect(patchElementClasses({ tag: 'div', class: [7, 'a b'] }, element, node, 2)).toBe(5);
    element.add_class_end(token);
    expect(element.className).toHaveLength(3);

    const called: string[] = [];
    Object.assign(widget, { first: () => called.push('first'), second: () => called.push('second') });
    const tap = () => element.click({ type: 'tap', path: [] } as never);
    patchElementEvents({ pointerclick: 'first' }, node, element, node.ext);
    tap();
    // Patching the same event again replaces the handler, so the second tap calls `second` alone.
    patchElementEvents({ pointerclick: 'second' }, node, element, node.ext);
    tap();
    expect(called).toEqual(['first', 'second']);
});
