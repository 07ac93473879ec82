/*
 * Drives the list widgets with simulated fingers, and checks which rows exist and where they are.
 * The tests open a widget, drag it, then look at scroll positions or at the numbers printed in the
 * rows. They share one stage, so `open` clears its body first. Paints don't wait for real frames:
 * `drag` flushes them after each move, and a test that causes a paint in another way must call
 * `flushPaint` itself.
 */
import { readFileSync } from 'node:fs';
import { beforeAll, expect, test, vi } from 'vitest';
import type { ContainerElement, TextElement } from 'zu_gui/engine/element';
import { flushPaint } from 'zu_gui/widget/flush';
import { getRealNode } from 'zu_gui/widget/real_node';
import { define, Stage } from 'zu_gui/widget/stage.fixture';
import type { Widget } from 'zu_gui/widget/widget';
import * as time from 'zu_utils/lang/time';
import { ListView } from './list_view';
import { Progressive } from './progressive/progressive';
import { RefreshList, ScrollType } from './refresh_list';
import { Rubber } from './rubber';

let stage: Stage;
/**
 * The path is relative, so the tests must run from the directory that contains "src".
 */
const read = (name: string) => readFileSync(`src/zu_gui/ui/${name}.tpl`, 'utf8');

beforeAll(async () => {
    stage = await Stage.open();
    define('zu_gui-ui-refresh_list', read('refresh_list'), { proto: RefreshList });
    define('zu_gui-ui-progressive-progressive', read('progressive/progressive'), { proto: Progressive });
    define('zu_gui-ui-rubber', read('rubber'), { proto: Rubber });
    define('zu_gui-ui-spring', read('spring'));
    // The fixed height of 100 lets the tests compute positions: n rows are n * 100 units long.
    define('test-row', '<div style="width: 100%; height: 100px"><span>{{it.i}}</span></div>');
    define('test-tile', '<div style="width: 100px; height: 100%"><span>{{it.i}}</span></div>');
});

const viewOf = (widget: Widget) => getRealNode(widget.tree) as ContainerElement;
/**
 * The direction passed here doesn't matter, because `items` doesn't use it.
 */
const itemsOf = (widget: Widget) => new ListView(widget, true).items;
const numbersOf = (widget: Widget) => itemsOf(widget).map((item) => Number((item.firstChild as TextElement).nodeValue));

/** Shows a widget alone on the whole screen. */
function open(name: string, props: object) {
    // Iterates over a copy, since removing a child changes the list of children.
    for (const old of [...stage.document.body.childNodes]) old.remove();
    const widget = stage.show(name, props);
    const place = viewOf(widget).parentNode!;
    for (const side of ['width', 'height']) stage.document.applyStyle(place.style, side, '100%');
    return widget;
}

/** Drags a finger over the element in steps of 40 units. Calls `last` before the finger is lifted. */
function drag(element: ContainerElement, x: number, y: number, last = () => {}) {
    const { document } = stage;
    const { x: left, y: top, width, height } = element.getBoundingClientRect();
    const [fromX, fromY] = [left + width / 2, top + height / 2];
    // A distance of -800 gives 20 steps, and 40 gives a single one. Below 40, no move would be
    // fired at all.
    const steps = Math.max(Math.abs(x), Math.abs(y)) / 40;
    const at = (share: number) => ({
        clientX: fromX + x * share,
        clientY: fromY + y * share,
        pointerId: 1,
        isPrimary: true,
    });
    document.downFire(at(0));
    for (let step = 1; step <= steps; step++) {
        document.moveFire(at(step / steps));
        // Paints after each move, because a RefreshList adds no rows while a paint is pending.
        flushPaint();
        document.checkScrollEles();
    }
    last();
    document.upFire(at(1));
    flushPaint();
}

const arr = Array.from({ length: 100 }, (_, i) => `${i}`);

test('a long list shows the items near the view, and notifies at its end', () => {
    const list = open('zu_gui-ui-refresh_list', { arr, widget: 'test-row' }) as RefreshList;
    const over = vi.fn();
    list.parentNode!.ext = { eventMap: new Map([['ev-scrolloverflow', over]]) } as never;
    expect(numbersOf(list)).toEqual(Array.from({ length: 20 }, (_, i) => i));
    // Stops at the first overflow event, which is sent only when no more rows can be added at that
    // end. The limit of 30 ends the loop if the event never comes.
    for (let i = 0; i < 30 && !over.mock.calls.length; i++) drag(viewOf(list), 0, -800);
    expect(list.props.showEnd).toBe(100);
    // Rows above the view are removed while others are added below, so far fewer than 100 remain.
    expect(numbersOf(list).length).toBeLessThanOrEqual(50);
    expect(numbersOf(list).at(-1)).toBe(99);
    const { scrollY, height } = viewOf(list);
    expect(scrollY + height).toBe(numbersOf(list).length * 100);
    over.mockClear();
    for (let i = 0; i < 30 && !over.mock.calls.length; i++) drag(viewOf(list), 0, 800);
    expect(numbersOf(list)[0]).toBe(0);
    expect(viewOf(list).scrollY).toBe(0);
});

test('visible items keep their position when others are added before them', () => {
    const list = open('zu_gui-ui-refresh_list', { arr, widget: 'test-row', showStart: 40, showEnd: 60 });
    const first = itemsOf(list)[0];
    const before = first.getBoundingClientRect().y;
    drag(viewOf(list), 0, 40);
    // At scroll position 0, `addAtStart` lowers `showStart` from 40 to 20. Row 40 then has 20
    // rows, or 2000 units, before it, and `afterUpdate` scrolls by as much to keep it in place.
    expect(numbersOf(list)[0]).toBe(20);
    expect(first.getBoundingClientRect().y).toBe(before);
});

test('a horizontal list scrolls horizontally', () => {
    const list = open('zu_gui-ui-refresh_list', { arr, widget: 'test-tile', orientation: ScrollType.X });
    drag(viewOf(list), -400, 0);
    expect(viewOf(list).scrollX).toBeGreaterThan(300);
    expect(viewOf(list).scrollY).toBe(0);
});

test('a list loads more items before it ends', async () => {
    const list = open('zu_gui-ui-refresh_list', { arr: arr.slice(0, 12), widget: 'test-row' }) as RefreshList;
    // The items are pushed into the list's own array. It is a slice, so the shared `arr` keeps its
    // 100 items.
    list.loadData = vi.fn(async (items: string[]) => items.push('more', 'and more'));
    drag(viewOf(list), 0, -40);
    drag(viewOf(list), 0, -40);
    // No promise can settle between the two drags, so `isLoding` prevents a second load.
    expect(list.loadData).toHaveBeenCalledTimes(1);
    // Lets the promise callbacks run, which request the paint that is flushed next.
    await new Promise((done) => setTimeout(done));
    flushPaint();
    expect(numbersOf(list)).toHaveLength(14);
});

test('a list that only grows adds items near its end', () => {
    const list = open('zu_gui-ui-progressive-progressive', { arr: arr.slice(0, 40), widget: 'test-row' });
    expect(numbersOf(list)).toHaveLength(10);
    drag(viewOf(list), 0, -400);
    // Starting from 10 rows, this takes at least two additions of 5.
    expect(numbersOf(list).length).toBeGreaterThanOrEqual(20);
    expect(numbersOf(list)[0]).toBe(0);
});

test('a list that is pulled too far springs back within half a second, and moves again', () => {
    // The clock stands still at 5000, so the list can't spring back until the test advances the
    // time.
    const clock = vi.spyOn(time, 'now').mockReturnValue(5000);
    const contentProps = { arr, widget: 'test-row' };
    const rubber = open('zu_gui-ui-rubber', { contentProps }) as Rubber;
    flushPaint();
    const root = viewOf(rubber);
    const isRowAt = (y: number) => {
        stage.document.layout();
        // `list` is the first row here, and its parent holds all rows. The loop climbs from the
        // element that was hit until it finds a child of that parent.
        const [list] = itemsOf(rubber.children.find(({ name }) => name.endsWith('refresh_list'))!);
        for (let at = stage.document.eventMgr.lookupEleByPointer(500, y); at; at = at.parentNode) {
            if (at.parentNode === list.parentNode) return true;
        }
        return false;
    };
    expect(isRowAt(1000)).toBe(true);
    // During a pull, `active` has switched off pointer events for the content, so no row is hit
    // until `end` switches them on again.
    drag(root, 0, 800, () => expect(isRowAt(1000)).toBe(false));
    expect(rubber.props.offset).toBeGreaterThan(300);
    clock.mockReturnValue(5500);
    // Two calls are needed: the first finds the time of the curve used up and sets the offset to
    // 0, the second sees this 0 and calls `end`.
    rubber.back();
    rubber.back();
    flushPaint();
    expect([rubber.props.offset, isRowAt(1000)]).toEqual([0, true]);
    clock.mockRestore();
    // If the pull were still active, `move` would stop these events and the list wouldn't scroll.
    drag(root, 0, -400);
    expect(viewOf(rubber.children[1]).scrollY).toBeGreaterThan(0);
});
