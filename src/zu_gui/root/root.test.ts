/*
 * Runs `Root` on a test stage, with small screens registered under names that start with `test-`.
 * The screens differ in their group, their configuration and the step at which they fail or close
 * themselves. Before each test a new root is shown and the shared `calls` is emptied; tests then
 * open screens with `open` or `popNew` and mostly compare the titles from `seen` with what should
 * be visible. Animated cases move time forward with `stage.pass`.
 */
import { readFileSync } from 'node:fs';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { AnimationControl } from 'zu_gui/engine/animation';
import { Animation } from 'zu_gui/engine/animation_tools';
import { AnimationCmd } from 'zu_gui/engine/tools';
import { Forelet } from 'zu_gui/widget/forelet';
import { getRealNode } from 'zu_gui/widget/real_node';
import { define, Stage } from 'zu_gui/widget/stage.fixture';
import { lookup, Widget } from 'zu_gui/widget/widget';
import { getGlobal } from 'zu_utils/util/frame_mgr';
import { Root } from './root';
import type { Screen } from './screen_stack';

let stage: Stage;
let root: Root;
const forelet = new Forelet();
const calls: string[] = [];

class Noted extends Widget {
    override destroy() {
        calls.push(`${this.name} gone`);
        return super.destroy();
    }
}

/** Closes itself again while it is being destroyed. */
class ClosesTwice extends Widget {
    override destroy() {
        root.close(this);
        return super.destroy();
    }
}

class FailsToClose extends Widget {
    override destroy(): boolean {
        throw new Error('an error in a screen');
    }
}

class FailsInSetProps extends Widget {
    override setProps() {
        throw new Error('an error in a screen');
    }
}

class FailsInCreate extends Widget {
    override create() {
        super.create();
        throw new Error('an error in a screen');
    }
}

class ClosesInFirstPaint extends Widget {
    override firstPaint() {
        super.firstPaint();
        root.close(this);
    }
}

beforeAll(async () => {
    stage = await Stage.open();
    define('test-root', readFileSync('src/zu_gui/root/root.tpl', 'utf8'), { proto: Root });
    // `lost` names a group that isn't in the root, which makes `groupOf` fall back to `main`.
    const groups = { a: 'main', b: 'main', second: 'secondary', tip: 'pop_tip', top: 'top', lost: 'nowhere' };
    for (const [name, group] of Object.entries(groups)) {
        define(`test-${name}`, `<div title="${name}"></div>`, { proto: Noted, config: { group } });
    }
    define('test-led', '<div></div>', { config: { group: 'top', isGuide: true } });
    define('test-broken', '<div></div>');
    lookup('test-broken')!.tpl!.value = () => {
        throw new Error('x/broken.tpl:1');
    };
    define('test-empty', '<div><test-nobody></test-nobody></div>');
    define('test-picky', '<div></div>', { proto: FailsInSetProps });
    define('test-unready', '<div></div>', { proto: FailsInCreate, forelet });
    define('test-stubborn', '<div title="stubborn"></div>', { proto: FailsToClose });
    define('test-hasty', '<div title="hasty"></div>', { proto: ClosesTwice });
    define('test-needless', '<div title="needless"></div>', { proto: ClosesInFirstPaint });
    define('test-kept', '<div title="{{it.title}}"></div>', { proto: Noted, config: { isCached: true } });
    define('test-stays', '<div title="stays"></div>', { config: { noHidden: true } });
});

beforeEach(() => {
    root = stage.show('test-root') as Root;
    calls.length = 0;
});

/** Titles of the visible screens, the lowest first. */
const seen = () =>
    root.groupsList
        .filter(({ visible }) => visible)
        .flatMap(({ screens }) => screens.map(getRealNode))
        .filter((element) => stage.isSeen(element!))
        .map((element) => element!.attributes.title);

const open = (name: string) => root.open(`test-${name}`)!;

test('a screen covers the one below until it closes', () => {
    const a = open('a');
    expect(seen()).toEqual(['a']);
    const b = open('b');
    expect(seen()).toEqual(['b']);
    const second = open('second');
    expect(seen()).toEqual(['second']);
    // `b` is not `curShowVNode`, so `close` removes it without showing anything. When `second`
    // closes, `findBack` finds no other screen in its group, searches the lower groups and reaches
    // `a`.
    root.close(b);
    expect(seen()).toEqual(['second']);
    root.close(second);
    expect(seen()).toEqual(['a']);
    root.close(a);
    expect([seen(), root.curShowVNode, root.children]).toEqual([[], undefined, []]);
});

// `stays` and `lost` both land in `main`. `lost` covers `stays`, but `noHidden` keeps `hideWidget`
// from hiding it. `tip` lies above the last opaque group, so `findBack` returns nothing for it.
test('tips cover nothing, some screens stay when they are covered, and a missing group is the main one', () => {
    open('stays');
    open('lost');
    open('tip');
    expect(seen()).toEqual(['stays', 'lost', 'tip']);
});

test('a broken screen neither covers others nor stays open', () => {
    const consoleError = vi.spyOn(console, 'error').mockImplementation(() => {});
    open('a');
    for (const name of ['broken', 'empty', 'picky', 'unready']) {
        // The empty props are needed: `build` calls `setProps` only if props are given, and
        // `test-picky` fails there.
        expect(root.popNew(`test-${name}`, {})).toBeUndefined();
    }
    expect([seen(), forelet.widgets]).toEqual([['a'], []]);
    // `close` shows `a` before it removes the screen on top, so the error from `destroy` can't
    // leave `a` hidden.
    root.close(open('stubborn'));
    expect(seen()).toEqual(['a']);
    expect(root.children).toHaveLength(1);
    expect(consoleError).toHaveBeenCalled();
    consoleError.mockRestore();
});

test('a screen that closes itself while it opens or closes leaves the others open', () => {
    open('a');
    expect(open('needless')).toBeUndefined();
    const hasty: Screen = open('hasty');
    hasty.closeAnim = motion('go');
    const forbid = vi.spyOn(root, 'forbidEvent');
    // When the animation ends, `remove` takes the node out of the group and then destroys the
    // screen. The second `close`, called from `destroy`, no longer finds the node there and
    // returns, so `forbidEvent` is called once.
    root.close(hasty);
    stage.pass(150);
    expect([seen(), root.children.length, forbid.mock.calls.length]).toEqual([['a'], 1, 1]);
    forbid.mockRestore();
});

test('a screen can be cached and reused', () => {
    const kept = root.open('test-kept', { title: 'first' })!;
    const element = getRealNode(kept.tree);
    root.close(kept);
    expect([seen(), root.children, calls]).toEqual([[], [], []]);
    // `open` takes a kept screen from `widgetCache` instead of building one, and `add` gives it
    // the new props. The empty `calls` above shows that closing hadn't destroyed it.
    expect(root.open('test-kept', { title: 'second' })).toBe(kept);
    expect([seen(), getRealNode(kept.tree) === element, element!.layer > 1]).toEqual([['second'], true, true]);
});

test('animations of a covered screen are paused', () => {
    open('a');
    const frames = new Animation('turn').add(0, 'opacity', '0').add(1, 'opacity', '1');
    stage.play(getRealNode(root.children[0].tree)!, frames);
    const playing = AnimationControl.animeMap.size;
    // `b` has no opening animation, so `a` is hidden at once and its entry moves from `animeMap`
    // to the paused ones. Closing `b` moves it back.
    const b = open('b');
    expect(AnimationControl.animeMap.size).toBe(playing - 1);
    root.close(b);
    expect(AnimationControl.animeMap.size).toBe(playing);
});

test('a pop-up is removed before its opener receives the result', () => {
    const answer = (kind: string) => (result: unknown) => calls.push(`${kind} ${result}`);
    root.popNew('test-top', {}, answer('ok'), answer('cancel'));
    (root.children[0] as Screen).ok!('领取');
    expect(calls).toEqual(['test-top gone', 'ok 领取']);
    expect([root.backList, root.routerList]).toEqual([[], []]);
    root.popNew('test-top');
    // This skips `ok` and `cancel`; the overridden `remove` still takes the entry out of both
    // lists.
    root.close(root.children[0] as Screen);
    expect([root.backList, root.routerList]).toEqual([[], []]);
});

test('"back" treats each pop-up by its back type', () => {
    const cancel = vi.fn();
    root.popNew('test-a', {}, null, cancel);
    root.popNew('test-b', {}, null, cancel, null, 'next');
    // `next` cancels `test-b` and then goes back again, which cancels `test-a`. Both get 'back' as
    // result and no step is left.
    expect(root.backCall()).toBe(0);
    expect(cancel.mock.calls).toEqual([['back'], ['back']]);

    root.popNew('test-a');
    root.popNew('test-b', {}, null, null, null, 'force');
    // `force` leaves the entry without a callback, so `backCall` changes nothing. `closeBack` sees
    // 2 steps before and after its first round and stops.
    expect([root.backCall(), root.closeBack()]).toEqual([2, 2]);
    expect(seen()).toEqual(['b']);
});

test('linked pop-ups close together', () => {
    const first = root.popNew('test-top')!;
    const second = root.popNew('test-tip')!;
    root.linkClose(first, second);
    // `linkClose` has replaced both callbacks by one that closes the second pop-up first, so
    // calling either closes both in this order.
    first.callback!(first.widget);
    expect(calls).toEqual(['test-tip gone', 'test-top gone']);
});

const motion = (name: string) => ({
    cmd: Object.assign(new AnimationCmd(name), { duration: 100 }),
    frames: new Animation(name).add(0, 'opacity', '0').add(1, 'opacity', '1'),
});

test('a screen with a closing animation is removed, even if its callback opens the next one', () => {
    open('a');
    root.popNew('test-b', {}, () => open('second'));
    const leaving: Screen = root.children[1];
    leaving.closeAnim = motion('go');
    // Closing makes `a` the top screen and shows it, then the callback opens `second`. `findBack`
    // skips `test-b`, whose closing animation still runs, so `a` is the one that gets hidden.
    leaving.ok!();
    root.close(leaving);
    expect(seen()).toEqual(['b', 'second']);
    stage.pass(150);
    expect([seen(), root.children.length]).toEqual([['second'], 2]);
    root.close(root.children[1]);
    expect(seen()).toEqual(['a']);
});

test('a screen opens and closes with its animations, and blocks taps meanwhile', () => {
    open('a');
    // Built and added separately, because `add` reads `openAnim` and `open` would leave no time to
    // set it.
    const screen: Screen = root.build('test-b')!;
    screen.openAnim = motion('come');
    screen.closeAnim = motion('go');
    root.add(screen);
    // `a` stays visible until the opening animation ends, and `close` shows it again before the
    // closing one starts.
    expect(seen()).toEqual(['a', 'b']);
    expect(root.forbidEventTime).toBeGreaterThan(0);
    stage.pass(150);
    expect(seen()).toEqual(['b']);
    root.close(screen);
    expect(seen()).toEqual(['a', 'b']);
    stage.pass(150);
    expect(seen()).toEqual(['a']);
});

test('blocked input allows presses inside a rectangle, and the first of them ends the block', () => {
    root.forbidEvent(500, [0, 0, 100, 100]);
    const press = (x: number, y: number) => {
        const event = { clientX: x, clientY: y, pointerId: 1, isPrimary: true };
        stage.document.downFire(event);
        return root.forbidEventTime > 0;
    };
    expect([press(200, 200), press(50, 50), press(200, 200)]).toEqual([true, false, false]);
});

test('a screen ignores presses until players could have seen it, unless it belongs to a guide', () => {
    const drawn: (() => void)[] = [];
    let time = performance.now();
    const mocks = [
        vi.spyOn(getGlobal(), 'setAfter').mockImplementation((step) => void drawn.push(step as () => void)),
        vi.spyOn(performance, 'now').mockImplementation(() => time),
    ];
    /**
     * Opens a screen whose first frame takes a second. Presses the screen `after` milliseconds after the end of this
     * frame, or before its end if `after` is negative. Returns whether the screen received the press.
     */
    const receivesPress = (name: string, after: number) => {
        const screen = open(name);
        const button = getRealNode(screen.tree)!;
        const onPress = vi.fn();
        button.addEventListener('pointerdown', onPress);
        const pick = vi.spyOn(stage.document.eventMgr, 'lookupEleByPointer').mockReturnValue(button);
        time += 1000;
        // Until these steps run, the start time of the screen is infinite and each press counts as
        // too early. A step left over from a closed screen changes nothing, because `hide` has
        // removed its entry.
        if (after >= 0) for (const step of drawn.splice(0)) step();
        time += after;
        stage.document.downFire({ clientX: 5, clientY: 5, pointerId: 1, isPrimary: true });
        pick.mockRestore();
        root.close(screen);
        return onPress.mock.calls.length > 0;
    };
    // The order matters: `kept` reuses its element, so the second result is false only if closing
    // has cleared the first start time. With 300 ms of reaction time, 400 passes and 200 doesn't.
    expect([receivesPress('kept', 400), receivesPress('kept', 200)]).toEqual([true, false]);
    expect([receivesPress('top', -1), receivesPress('top', 200), receivesPress('top', 400)]).toEqual([
        false,
        false,
        true,
    ]);
    // `isGuide` keeps `showNode` from starting a reaction time, so a press at 0 ms gets through.
    expect(receivesPress('led', 0)).toBe(true);
    for (const mock of mocks) mock.mockRestore();
});
