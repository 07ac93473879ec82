import { beforeAll, expect, test, vi } from 'vitest';
import { getRealNode } from 'zu_gui/widget/real_node';
import { define, Stage } from 'zu_gui/widget/stage.fixture';
import { Widget } from 'zu_gui/widget/widget';
import { showCardAnim, showHideAnim, showOrHideBtnAnim } from './animation';
import { closeWidgetAnim, DIRECTION, openWidgetAnimOff } from './public.wcss';

let stage: Stage;

beforeAll(async () => {
    stage = await Stage.open();
    define('test-card', '<div><div id="list"></div></div>');
});

/** Returns a function that lets time pass, in milliseconds, and returns the last value written to the style. */
const watch = (widget: Widget, property: 'transform' | 'height' | 'opacity') => {
    const written: unknown[] = [];
    const element = property === 'height' ? getRealNode(widget.tree)!.firstChild! : getRealNode(widget.tree)!;
    Object.defineProperty(element.style, property, { set: (value) => written.push(value) });
    return (time: number) => {
        stage.pass(time);
        return written.at(-1);
    };
};

test('a closing dialog fades, and shrinks unless that is switched off', () => {
    const [both, fades] = [stage.show('test-card'), stage.show('test-card')];
    const done = vi.fn();
    const [scaled, faded] = [watch(both, 'transform'), watch(fades, 'transform')];
    closeWidgetAnim(both.tree, done);
    closeWidgetAnim(fades.tree, done, false);
    expect([scaled(300), faded(0), done.mock.calls.length]).toEqual([
        [
            { t: 'r', d: 0 },
            {
                t: 't',
                d: [
                    [0, 0],
                    [0, 0],
                ],
            },
            { t: 's', d: [0, 0] },
        ],
        undefined,
        2,
    ]);
    closeWidgetAnim(undefined, done);
    expect(done).toHaveBeenCalledTimes(3);
});

test('a panel slides in along its axis', () => {
    const widget = stage.show('test-card');
    const at = watch(widget, 'transform');
    openWidgetAnimOff(widget.tree, 1000, undefined, DIRECTION.isX, 100);
    expect(at(16)).toContainEqual({
        t: 't',
        d: [
            [0, expect.closeTo(-100, 0)],
            [0, 0],
        ],
    });
});

test('a second card animation replaces the first, and only its end callback runs', () => {
    const widget = stage.show('test-card');
    const [first, second] = [vi.fn(), vi.fn()];
    showCardAnim(widget, 10, first);
    showCardAnim(widget, 20, second);
    stage.pass(600);
    expect([first.mock.calls.length, second.mock.calls.length]).toEqual([0, 1]);
});

test('a list closes to nothing, and a widget without a tree does nothing', () => {
    const widget = stage.show('test-card');
    const at = watch(widget, 'height');
    showHideAnim(widget, 'list', 100, false);
    expect(at(150)).toEqual([0, 0]);
    const done = vi.fn();
    showOrHideBtnAnim(new Widget(), done, 'ad');
    stage.pass(600);
    expect(done).not.toHaveBeenCalled();
});
