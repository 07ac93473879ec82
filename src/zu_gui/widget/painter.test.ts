/*
 * Tests the life of widgets from creation through repaints to removal, along with their events,
 * handler texts and forelets. The tests share one stage, and `beforeAll` defines an outer widget
 * that places an inner one; `show` creates a new pair of them. `Noted` writes each hook call to
 * `calls`, which is emptied before each test. Many tests empty it again after the setup, so that
 * they compare only the calls they are about.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { Animation } from 'zu_gui/engine/animation_tools';
import type { GuiEvent } from 'zu_gui/engine/event_base';
import { Style } from 'zu_gui/engine/style';
import { HandlerResult } from 'zu_utils/util/event';
import { murmurhash3_32s } from 'zu_utils/util/hash';
import { notify, parseHandler } from './event';
import { flushPaint } from './flush';
import { Forelet } from './forelet';
import { removeWidget } from './painter';
import { getRealNode } from './real_node';
import { define, Stage } from './stage.fixture';
import { type Data, relative, Widget } from './widget';

let stage: Stage;
const calls: string[] = [];
const names = ['create', 'firstPaint', 'attach', 'beforeUpdate', 'afterUpdate', 'destroy', 'detach'] as const;

/** Logs the calls of its hooks. */
class Noted extends Widget {
    /**
     * Puts a wrapper for each hook on the instance, where it hides the method of the class. The
     * wrapper logs before it calls the hook, so `calls` shows the order in which hooks start. The
     * name is shortened to its last part: 'app-page-inner' is logged as 'inner'.
     */
    constructor() {
        super();
        for (const name of names) {
            // Bound here because the wrapper calls it as a plain function, without a receiver.
            const own = (this[name] as () => unknown).bind(this);
            this[name] = (() => {
                calls.push(`${this.name.split('-').pop()}.${name}`);
                return own();
            }) as never;
        }
    }

    /**
     * Objects are logged as 'event', so the expected texts don't depend on the contents of an
     * event.
     */
    tapped(...args: unknown[]) {
        calls.push(`tapped ${JSON.stringify(args.map((arg) => (typeof arg === 'object' ? 'event' : arg)))}`);
    }
}

beforeAll(async () => {
    stage = await Stage.open();
    const files = { css: './page.wcss' };
    define('app-page-inner', '<div class="c" w-class="own" style="left: 1px; top: 2px" id="inner"></div>', {
        proto: Noted,
        files,
    });
    // `inner$` is relative to the folder of this template and so means app-page-inner.
    define(
        'app-page-outer',
        `<div><inner$ n="{{it.n}}" class="{{it.look}}" style="left: {{it.x}}px" ev-pick="tapped(e.n, 2)" on-tap="tapped(1, 'a', e)"></inner$></div>`,
        { proto: Noted, files },
    );
});

beforeEach(() => {
    calls.length = 0;
});

const show = (props: Data) => {
    const outer = stage.show('app-page-outer', props);
    return { outer, inner: outer.children[0], element: getRealNode(outer.children[0].tree)! };
};

/**
 * The test chooses the time stamp, so the limit between two taps can be tried without waiting.
 */
const tap = (timeStamp: number): GuiEvent =>
    ({ type: 'pointerclick', timeStamp, path: [], x: 7 }) as unknown as GuiEvent;

test('hooks of inner widgets run first, and `afterUpdate` runs with the flush', () => {
    const { outer } = show({ n: 1, x: 5 });
    outer.setProps({ n: 2, x: 5 });
    outer.paint();
    // Nothing has changed since the paint before, so this one logs `beforeUpdate` for the outer
    // widget only. The inner widget isn't updated again, which is why `afterUpdate` appears once
    // for it and twice for the outer one.
    outer.paint();
    flushPaint();
    // This removes the tree of the outer widget and not the widget itself, so the log ends with
    // hooks of the inner one.
    stage.painter.removeNode(outer.tree!);
    expect(calls).toEqual([
        ...['outer.create', 'inner.create', 'inner.firstPaint', 'outer.firstPaint', 'inner.attach'],
        ...['outer.beforeUpdate', 'inner.beforeUpdate', 'outer.beforeUpdate'],
        ...['inner.afterUpdate', 'outer.afterUpdate', 'outer.afterUpdate'],
        ...['inner.destroy', 'inner.detach'],
    ]);
});

test('the node that places a widget overrides classes and styles of its root', () => {
    const { outer, element } = show({ n: 1, x: 5, look: 'big' });
    // A class from `w-class` is hashed with the hash of its sheet's path as the seed, which keeps
    // equal names in different sheets apart. Classes from `class` use the seed 0.
    const own = murmurhash3_32s('own', murmurhash3_32s('app/page/page.wcss', 0));
    expect(element.className).toEqual([murmurhash3_32s('c', 0), own, murmurhash3_32s('big', 0)]);
    // `left` comes from the placing node and replaces the 1px of the root, while `top` is still
    // the root's own.
    expect(stage.draw(element)).toContain('[["left","5px"],["top",[0,2]]]');
    calls.length = 0;
    outer.setProps({ n: 1, x: 9, look: 'small' });
    outer.paint();
    expect(stage.draw(element)).toContain('["left","9px"]');
    expect(element.className[2]).toBe(murmurhash3_32s('small', 0));
    // `n` is the same as before, so the new class and style reach the element without an update of
    // the inner widget.
    expect(calls).toEqual(['outer.beforeUpdate']);
});

test('functions of `atEnd` run once, when the widget or its parent is removed', () => {
    const { outer, inner } = show({ n: 1 });
    calls.length = 0;
    for (const widget of [outer, inner]) widget.atEnd(() => calls.push(`${widget.name} over`));
    removeWidget(outer);
    // The second call must do nothing, or the functions would be logged twice.
    removeWidget(outer);
    expect(calls.filter((call) => call.endsWith('over'))).toEqual(['app-page-outer over', 'app-page-inner over']);

    // This widget removes itself while it is still being shown for the first time. Its child must
    // still be destroyed, and only once.
    class Brief extends Widget {
        override firstPaint() {
            removeWidget(this);
        }
    }
    define('app-page-brief', '<div><inner$></inner$></div>', { proto: Brief });
    calls.length = 0;
    stage.show('app-page-brief');
    expect(calls.filter((call) => call === 'inner.destroy')).toHaveLength(1);
});

test('a removed widget can no longer be painted', () => {
    const { outer, inner } = show({ n: 1 });
    removeWidget(inner);
    // Takes out the inner element if there still is one, so that anything drawn there afterwards
    // could only come from `paint`.
    getRealNode(outer.tree)!.firstChild?.remove();
    const before = stage.draw(getRealNode(outer.tree));
    inner.paint();
    expect([stage.draw(getRealNode(outer.tree)), inner.tree]).toEqual([before, null]);
});

test('a widget that is painted again while its tree is created appears once, with the last data', () => {
    class Asking extends Widget {
        override firstPaint() {
            // Runs while the tree of the parent is still being built. The parent's `ready` then
            // sets new props and paints, so one paint starts inside another.
            notify(this.parentNode, 'ev-ready', {});
        }
    }
    class Answering extends Widget {
        ready() {
            this.setProps({ text: '二' });
            this.paint();
        }
    }
    define('app-page-asking', '<div></div>', { proto: Asking });
    define('app-page-answering', '<div><asking$ ev-ready="ready"></asking$><span>{{it.text}}</span></div>', {
        proto: Answering,
    });
    const place = stage.show('app-page-answering', { text: '一' }).parentNode!.realNode!;
    // The first and last child are the same element only if the nested paint left no second copy
    // behind.
    expect(place.lastChild).toBe(place.firstChild);
    expect(stage.draw(place)).toContain('二');
});

test('a child that throws is left out, and appears in its place once it can be shown', () => {
    class Picky extends Widget {
        override setProps(props: Data) {
            if (!props.text) throw new Error('there is nothing to show');
            super.setProps(props);
        }
    }
    const failures = vi.spyOn(console, 'error').mockImplementation(() => {});
    define('app-page-picky', '<span>{{it.text}}</span>', { proto: Picky });
    define(
        'app-page-row',
        '<div>{{for text of it.all}}<picky$>{ "text": {{text}} }</picky$>{{end}}<span>后</span></div>',
    );
    // The second text is empty, so its widget throws and the row shows only the other two. The
    // span at the end shows whether later widgets are inserted before it or just appended.
    const row = stage.show('app-page-row', { all: ['一', '', '三'] });
    // Picks the last character of each line of the drawing, which is why the texts are one
    // character long.
    const texts = () => stage.draw(getRealNode(row.tree)).match(/\S$/gm);
    expect(texts()).toEqual(['一', '三', '后']);
    for (const all of [
        ['一', '二', ''],
        ['一', '二', '三', '四'],
    ]) {
        row.setProps({ all });
        row.paint();
    }
    expect(texts()).toEqual(['一', '二', '三', '四', '后']);
    // One failure is the empty second text of the first render, the other the empty third text of
    // the first update. They are counted before the frame below, which starts with an empty text
    // again.
    expect(failures).toHaveBeenCalledTimes(2);

    // Here the failing widget is the root of the template, so there is no element around it to
    // hold its place.
    define('app-page-frame', '<picky$>{ "text": {{it.text}} }</picky$>');
    const frame = stage.show('app-page-frame', { text: '' });
    frame.setProps({ text: '一' });
    frame.paint();
    expect(frame.children.map(({ props }) => props)).toEqual([{ text: '一' }]);
    failures.mockRestore();
});

test('each repaint resets an input to the value in its template', () => {
    define('app-page-form', '<div><input value="{{it.name}}" title="{{it.title}}" /></div>');
    const form = stage.show('app-page-form', { name: '小明', title: 1 });
    const input = getRealNode(form.tree)!.firstChild!;
    input.value = '小红';
    // Only the title changes. The value in the template is the same as before, yet it must replace
    // what was typed.
    form.setProps({ name: '小明', title: 2 });
    form.paint();
    expect(input.value).toBe('小明');
});

test('a rebuilt widget keeps its position, and the attributes of the node that places it', () => {
    const { outer, inner } = show({ n: 1 });
    // An element after the inner one makes the position visible: a rebuilt element that was merely
    // appended would end up behind it.
    const last = stage.document.createElement('div')!;
    getRealNode(outer.tree)!.appendChild(last);
    const old = getRealNode(inner.tree)!;
    inner.paint(true);
    const fresh = getRealNode(inner.tree)!;
    expect([fresh === old, old.isDestroy, fresh.nextSibling === last]).toEqual([false, true, true]);
    // `n` is set by the placing node and not by the inner template, so the rebuild has to apply it
    // to the new element again.
    expect(fresh.attributes.n).toBe(1);
});

test('a tap calls the method, and the next one within 300 ms does not, even after a repaint', () => {
    const { outer, element } = show({ n: 1 });
    element.click(tap(1000));
    outer.setProps({ n: 2 });
    outer.paint();
    calls.length = 0;
    // The tap at 1000 blocks others until 1300, so 1200 is too early and 1300 is just late enough.
    // The repaint in between must not reset that time.
    element.click(tap(1200));
    expect(calls).toEqual([]);
    element.click(tap(1300));
    expect(calls).toEqual(['tapped [1,"a","event"]']);
});

test('the end of an animation is reported, also after it was stopped and restarted', () => {
    Style.setAnimationCfgRequest((_, name) => new Animation(name).add(0, 'opacity', '0').add(1, 'opacity', '1'));
    define('app-page-moving', '<div anim="fall-end-tapped" style="animation: {{it.play}}"></div>', { proto: Noted });
    const widget = stage.show('app-page-moving', { play: 'fall 100ms' });
    // The empty value stops the animation and the second one starts it anew. A handler left over
    // from the first run would show up as a second call.
    for (const play of ['', 'fall 100ms']) {
        widget.setProps({ play });
        widget.paint();
    }
    calls.length = 0;
    // 150 ms is past the end of the 100 ms animation.
    stage.pass(150);
    expect(calls).toEqual(['tapped []']);
});

test('events of a child bubble up to the template that places it', () => {
    const { inner } = show({ n: 1 });
    calls.length = 0;
    // The inner template has no handler for this event. The outer one has `tapped(e.n, 2)`, so n =
    // 3 arrives as [3, 2].
    notify(inner.tree, 'ev-pick', { n: 3 });
    expect(calls).toEqual(['tapped [3,2]']);
});

// The columns are the handler text, the parsed arguments, the index of the event among them (-1 if
// it isn't passed) and the path of a field below `e`. '$_' holds the place of the event. An e
// inside a quoted string or used as an object key isn't the event.
test.each<[string, unknown[] | undefined, number, string?]>([
    ['pick', undefined, -1],
    ['pick(e)', ['$_'], 0],
    ["pick(1, 'a, e')", [1, 'a, e'], -1],
    ['pick(2, e.x.y)', [2, '$_'], 1, 'x.y'],
    ['pick({"e": 1}, e)', [{ e: 1 }, '$_'], 1],
])('the handler text %s', (text, args, eventAt, field) => {
    // `toEqual` ignores properties that are undefined, so the rows without a field pass whether or
    // not the key exists.
    expect(parseHandler(text)).toEqual(args ? { method: 'pick', args, eventAt, field } : { method: 'pick', eventAt });
});

test('a broken argument list is rejected when it is bound', () => {
    expect(() => parseHandler('pick(a b)')).toThrow('parseArgs fail, args: a b');
    expect(HandlerResult.BREAK_OK).toBe(2);
});

test('names with "$" are relative to the folder of the template', () => {
    const base = 'p-q-r.tpl';
    // Without '$' a name is taken as it is. One '$' replaces the last part of the base, and a
    // second one goes up another level: p-q-r gives p-q-c, then p-c.
    expect(['a-b', 'c$', 'c$$'].map((name) => relative(name, base))).toEqual(['a-b', 'p-q-c', 'p-c']);
    expect(relative('c$', 'plain')).toBe('c');
});

test('a forelet gives all its widgets the last data, once', async () => {
    const forelet = new Forelet();
    define('app-page-shared', '<span>{{it1.text}}</span>', { forelet });
    const [first, second] = [stage.show('app-page-shared'), stage.show('app-page-shared')];
    const paint = vi.spyOn(first, 'paint');
    forelet.paint({ text: '一' }, true);
    // Both calls come before the widgets are painted, so they lead to one paint with the later
    // data. The `true` of the first call still counts, although the second call leaves it out.
    forelet.paint({ text: '二' });
    await vi.waitFor(() => expect(paint).toHaveBeenCalledWith(true));
    expect(paint).toHaveBeenCalledTimes(1);
    expect(stage.draw(getRealNode(second.tree))).toContain('二');
    forelet.removeWidget(first);
    expect(forelet.getWidget('app-page-shared')).toBe(second);
    // A widget shown after the paint starts with the forelet's last data.
    expect(stage.show('app-page-shared').state).toEqual({ text: '二' });
});

test('changes that a widget makes to its props affect no other widget', () => {
    class Counting extends Widget {
        override create() {
            super.create();
            // Writes to the widget's own props. If they were shared with the template, the second
            // `shown()` would find n = 1 already there and give 2.
            this.props.n = (this.props.n ?? 0) + 1;
        }
    }
    define('app-counting', '<span></span>', { proto: Counting });
    define('app-twice', '<div><app-counting>{ kind: 1 }</app-counting><app-counting id="a"></app-counting></div>');
    const shown = () => stage.show('app-twice', {}).children.map(({ props }) => props);
    // The names follow the order in the template. `children` lists the widget placed last first.
    const [second, first] = [
        { id: 'a', n: 1 },
        { kind: 1, n: 1 },
    ];
    expect([shown(), shown()]).toEqual([
        [second, first],
        [second, first],
    ]);
});
