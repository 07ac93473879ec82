/*
 * Checks how animations run over time, by moving a fake clock and rendering a document. Each test
 * puts an animation on an element, directly through play or by applying a style, then calls tick
 * with the milliseconds of each frame. Results are read from two records: the values that a
 * watched style property receives, and the kinds of the listeners called. The first frame after
 * the delay counts as 1 ms, which explains values such as 1 / 500 = 0.002.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { AnimationControl } from './animation';
import { Animation, AnimeTools, type KeyFrames } from './animation_tools';
import type { Document } from './document';
import type { Element } from './element';
import { MathTools } from './math_tools';
import { add, stage } from './stage.fixture';
import { Style } from './style';
import { Tools } from './tools';

// Makes the engine's clock follow Date, which is what the fake timers replace.
vi.mock('zu_utils/lang/time', () => ({ now: () => Date.now() }));

let document: Document;
let element: Element;
let notified: string[];

beforeEach(() => {
    vi.useFakeTimers({ toFake: ['Date'] });
    MathTools.Init();
    // The control keeps its state in static fields, so elements of the previous test would go on
    // playing. With `now` at 0, a new animation takes its first time from the clock instead of
    // from an old frame.
    AnimationControl.animeMap.clear();
    AnimationControl.now = 0;
    document = stage();
    element = add(document);
    notified = [];
});
afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
});

const fade = new Animation('fade').add(0, 'opacity', '0').add(1, 'opacity', '1');

/** Returns a list of the values that the property receives from now on. */
function watch(property: string) {
    const seen: unknown[] = [];
    const setter = Object.getOwnPropertyDescriptor(Object.getPrototypeOf(Style.prototype), property)!.set!;
    Object.defineProperty(element.style, property, {
        set(value: unknown) {
            seen.push(value);
            setter.call(this, value);
        },
    });
    return seen;
}

function play(command: string, frames: KeyFrames = fade) {
    const [cmd] = Tools.animation(command);
    element.style.addAnimation(AnimeTools.initRuntimeAnimation(cmd, frames));
    for (const kind of ['start', 'loop', 'end']) {
        element.style.addAnimListener(cmd.name, kind, () => notified.push(kind));
    }
}

/**
 * Renders one frame per step, after the clock has moved by that many milliseconds.
 */
function tick(...steps: number[]) {
    for (const step of steps) {
        vi.advanceTimersByTime(step);
        document.render();
    }
}

it('plays from its very start to its end, and stays there', () => {
    const opacity = watch('opacity');
    play('fade 500ms linear 0ms 1 normal none');
    // The first frame counts as 1 ms despite its 2000. The next ones reach 250 and 499 ms, and the
    // fourth reaches 515, which ends the animation. The fifth shows that nothing follows.
    tick(2000, 249, 249, 16, 16);
    expect(opacity).toEqual([0.002, 0.5, 0.998, 1]);
    expect(notified).toEqual(['start', 'loop', 'end']);
});

it.each([
    ['none', []],
    ['both', [0, 0]],
])('during its delay, fill mode "%s" shows %j', (fill, shown) => {
    const opacity = watch('opacity');
    play(`fade 500ms linear 300ms 1 normal ${fill}`);
    tick(100, 100);
    // Both frames fall within the delay. Mode "both" writes the first keyframe in each of them,
    // and "none" leaves the property alone.
    expect(opacity).toEqual(shown);
    expect(notified).toEqual([]);
});

it.each([
    ['reverse', 1 - 0.002, 0],
    // The final value belongs to the next run, which would go forwards.
    ['alternate', 1 - 0.002, 1],
    ['alternate-reverse', 0.002, 0],
])('direction "%s" begins at %f and ends at %f', (direction, first, last) => {
    const opacity = watch('opacity');
    play(`fade 500ms linear 0ms 1 ${direction} none`);
    tick(16, 600);
    expect(opacity).toEqual([first, last]);
});

it('loops without end, and notifies once however many runs have passed', () => {
    play('fade 500ms linear 0ms infinite normal none');
    // The second frame reaches 2001 ms and jumps from run 1 to run 5, which gives one
    // notification. The third stays in run 5.
    tick(16, 2000, 10);
    expect(notified).toEqual(['start', 'loop']);
});

it('lets an end listener start another animation of the same name', () => {
    const ends: number[] = [];
    const again = () => {
        ends.push(Date.now());
        if (ends.length < 3) play('fade 100ms linear 0ms 1 normal none');
        element.style.addAnimListener('fade', 'end', again);
    };
    play('fade 100ms linear 0ms 1 normal none');
    element.style.addAnimListener('fade', 'end', again);
    // One animation takes eight frames: 1 ms after the first and 1 + 7 * 16 = 113 after the
    // eighth. Forty frames leave room for three of them, and for a fourth that must not come.
    tick(...Array(40).fill(16));
    expect(ends).toHaveLength(3);
});

it('allows a duration of 0, and listeners that throw', () => {
    play('fade 0ms linear 0ms 2 normal none');
    element.style.addAnimListener('fade', 'start', () => {
        throw new Error('a listener');
    });
    const report = vi.spyOn(console, 'error').mockImplementation(() => {});
    tick(16, 16, 16);
    // The start listener that throws has replaced the one from play, hence no 'start'. A duration
    // of 0 counts as 1 ms, so the second frame is already past both runs.
    expect(notified).toEqual(['loop', 'end']);
    expect(report).toHaveBeenCalledOnce();
});

it('interpolates each property by its own rule', () => {
    // The setters are installed before the animation starts, so the lists hold values from the
    // first frame on.
    const [transform, translateX, visibility] = ['transform', 'translateX', 'backgroundImage'].map(watch);
    const frames = new Animation('go')
        .add(0, 'transform', 'scale(0)')
        .add(1, 'transform', 'scale(1) translateY(-50px)')
        .add(0.5, 'translateX', '0px')
        .add(1, 'translateX', '10px')
        .add(0, 'backgroundImage', 'a.png')
        .add(1, 'backgroundImage', 'b.png');
    play('go 100ms linear 0ms 1 normal none', frames);
    // The frames show the progress 0.01, 0.5 and 0.75, and then the end.
    tick(16, 49, 25, 100);
    expect(transform[1]).toEqual([
        { t: 'r', d: 0 },
        {
            t: 't',
            d: [
                [0, 0],
                [0, -25],
            ],
        },
        { t: 's', d: [0.5, 0.5] },
    ]);
    // The first keyframe of translateX is at 0.5, so the first two frames write nothing. At 0.75,
    // halfway between its keyframes, the value is 5.
    expect(translateX).toEqual([
        [0, 5],
        [0, 10],
    ]);
    // Images can't be mixed: the first one stays until the second keyframe is reached.
    expect(visibility).toEqual(['a.png', 'a.png', 'a.png', 'b.png']);
});

it('starts what a style names, keeps what plays, and stops what is no longer named', () => {
    Style.setAnimationCfgRequest((_element, name) => (name === 'unknown' ? undefined : { ...fade, name }));
    const opacity = watch('opacity');
    const style = (text: string) => document.applyStyle(element.style, 'animation', text);
    style('a 500ms linear 0ms 1 normal none, unknown 1s linear 0s 1 normal none');
    tick(16, 100);
    style('a 900ms linear 0ms 1 normal none');
    tick(100);
    // The last value is 201 / 500. The animation keeps its old duration and position when the
    // style names it again; with 900 ms it would show about 0.223.
    expect(opacity).toEqual([0.002, 0.202, 0.402]);
    style('b 500ms linear 0ms 1 normal none');
    tick(16);
    expect(opacity.at(-1)).toBe(0.002);
});

it('an animation that is stopped early leaves its last keyframe, unless it has not shown anything yet', () => {
    Style.setAnimationCfgRequest(() => fade);
    const opacity = watch('opacity');
    for (const fill of ['none', 'both']) {
        document.applyStyle(element.style, 'animation', `fade 500ms linear 1000ms 1 normal ${fill}`);
        tick(700);
        document.applyStyle(element.style, 'animation', '');
        tick(700);
    }
    // Both values come from "both": 0 during the delay, and 1 when the animation is stopped. With
    // "none", nothing was shown before the stop, so nothing is written.
    expect(opacity).toEqual([0, 1]);
});

it('calls the nearest listener above, and every hook on the way', () => {
    const parent = add(document);
    parent.appendChild(element);
    element.style.addAnimListenerHook('fade', 'end', () => notified.push('own hook'));
    parent.style.addAnimListener('fade', 'end', () => notified.push('parent'));
    document.body.style.addAnimListener('fade', 'end', () => notified.push('body'));
    const [cmd] = Tools.animation('fade 50ms linear 0ms 1 normal none');
    // Adds the animation without play, whose listeners on the element itself would be nearer than
    // the parent's.
    element.style.addAnimation(AnimeTools.initRuntimeAnimation(cmd, fade));
    tick(16, 100);
    expect(notified).toEqual(['own hook', 'parent']);
});

it('drops the animations of a destroyed element', () => {
    play('fade 500ms linear 0ms infinite normal none');
    const opacity = watch('opacity');
    element.remove();
    // The element is destroyed while its animation is still registered, so the next frame has to
    // drop it without writing a value.
    tick(16, 16);
    expect(opacity).toEqual([]);
});

it('ends when a start listener destroys the element', () => {
    // A cell is set through setAttribute, not through the style, and this still happens in the
    // frame whose start listener has removed the element. The test requires that this does no harm
    // and that no other listener follows.
    const cells = new Animation('run').add(0, 'cellId', '0').add(1, 'cellId', '3');
    Object.assign(element.attributes, { cellWidth: 10, cellHeight: 10 });
    play('run 100ms linear 0ms 1 normal none', cells);
    element.style.addAnimListener('run', 'start', () => {
        notified.push('closed');
        element.remove();
    });
    tick(16, 16);
    expect(notified).toEqual(['closed']);
});
