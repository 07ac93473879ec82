/*
 * Feeds hand-made pointer and wheel input to a document and checks which events reach its
 * elements, in which order, and how far lists scroll. Each test gets a fresh stage with a button
 * inside a parent, and listeners on both append lines such as `button pointerup` to `received`, so
 * one array shows receiver, kind and order. The fake clock moves only where a test advances it,
 * which makes limits of a single millisecond testable.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { Document } from './document';
import type { ContainerElement, Element } from './element';
import type { GuiEvent, RawEvent } from './event_base';
import { add, at, stage } from './stage.fixture';

// Looks up `Date` at each call, so the time seen by the event code follows the fake clock
// installed in `beforeEach`.
vi.mock('zu_utils/lang/time', () => ({ now: () => Date.now() }));

let document: Document;
let parent: ContainerElement;
let button: ContainerElement;
let received: string[];

const kinds = ['pointerdown', 'pointerup', 'pointerclick', 'pointermove', 'longTap', 'dbclick', 'multipointer'];

function listen(name: string, element: Element) {
    for (const kind of kinds) element.addEventListener(kind, () => received.push(`${name} ${kind}`));
}

beforeEach(() => {
    // `performance` stays real here. `delayOf` compares time stamps with `performance.now()`, so a
    // test can make an event look late without moving the fake clock.
    vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'] });
    document = stage();
    parent = add(document, at(0, 0, 500, 500));
    button = add(document, at(100, 100, 200, 200), parent);
    received = [];
    listen('parent', parent);
    listen('button', button);
    document.layout();
});
afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
});

const pointer = (x: number, y: number, more: Partial<RawEvent> = {}): RawEvent => ({
    clientX: x,
    clientY: y,
    pointerId: 1,
    isPrimary: true,
    ...more,
});
const second = { pointerId: 2, isPrimary: false };

function tap(x = 150, y = 150, milliseconds = 50) {
    document.downFire(pointer(x, y));
    vi.advanceTimersByTime(milliseconds);
    document.upFire(pointer(x, y));
}

it('sends a press, a release and a click to the button and then to its parent', () => {
    tap();
    expect(received).toEqual([
        'button pointerdown',
        'parent pointerdown',
        'button pointerup',
        'parent pointerup',
        'button pointerclick',
        'parent pointerclick',
    ]);
});

it('lets a listener stop a press, but never a release', () => {
    const stop = (event: GuiEvent) => {
        event.stopPropagation = true;
    };
    button.addEventListener('pointerdown', stop);
    button.addEventListener('pointerup', stop);
    tap();
    expect(received).not.toContain('parent pointerdown');
    expect(received).toContain('parent pointerup');
});

// Both limits are exclusive. 599 ms is below 600, and 29 units give 841, below 30 squared, which
// is 900. The other rows each sit exactly on one limit and lose the click.
it.each([
    [599, 29, true],
    [600, 0, false],
    [100, 30, false],
])('a release after %i ms and %i units: click is %s', (time, distance, clicks) => {
    document.downFire(pointer(150, 150));
    vi.advanceTimersByTime(time);
    document.upFire(pointer(150 + distance, 150));
    expect(received.includes('button pointerclick')).toBe(clicks);
});

it('recognises a quick tap even if a busy page receives its end late', () => {
    document.downFire(pointer(150, 150));
    vi.advanceTimersByTime(900);
    // The event claims to have happened 850 ms before its delivery. Subtracting that wait from the
    // 900 ms leaves a press of about 50 ms, well within the click limit of 600. The long tap timer
    // needs 1000 ms and hasn't fired yet.
    document.upFire(pointer(150, 150, { timeStamp: performance.now() - 850 }));
    expect(received).toContain('button pointerclick');
});

it.each([
    [800, true],
    [801, false],
])('two clicks %i ms apart make a double click: %s', (pause, doubles) => {
    tap();
    // A click happens on release, 50 ms into each tap. The second tap adds its own 50 ms, so
    // waiting `pause - 50` places the clicks exactly `pause` apart; 800 still counts, 801 doesn't.
    vi.advanceTimersByTime(pause - 50);
    tap();
    expect(received.includes('button dbclick')).toBe(doubles);
});

it('begins a new pair with the third click', () => {
    // The second click uses up the stored first one, so the third finds nothing to pair with.
    // Without that, three taps would give two double clicks.
    for (let i = 0; i < 3; i++) tap();
    expect(received.filter((line) => line === 'button dbclick')).toHaveLength(1);
});

it('turns a long press into a long tap without a click', () => {
    tap(150, 150, 1000);
    expect(received).toContain('button longTap');
    expect(received).not.toContain('button pointerclick');
});

it('ends the timer of a press that was released over nothing, so that the next press stays a click', () => {
    document.downFire(pointer(150, 150));
    document.upFire(pointer(5000, 5000));
    // A timer left over from the first press would be due at 1000 ms, which is 100 ms into the
    // second press of 300 ms, and would turn it into a long tap.
    vi.advanceTimersByTime(900);
    received.length = 0;
    tap(150, 150, 300);
    expect(received).toContain('button pointerclick');
    expect(received).not.toContain('button longTap');
});

it('treats a cancelled pointer as a release without a click', () => {
    document.downFire(pointer(150, 150));
    // Same place and no time elapsed: as a normal release this would be a click. The 2000 ms
    // afterwards show that the long tap timer has ended too.
    document.cancelFire(pointer(150, 150));
    vi.advanceTimersByTime(2000);
    expect(received).toEqual(['button pointerdown', 'parent pointerdown', 'button pointerup', 'parent pointerup']);
});

it('sends a release over nothing to all elements that received the press', () => {
    document.downFire(pointer(150, 150));
    document.downFire(pointer(160, 160, second));
    document.upFire(pointer(5000, 5000, second));
    expect(received).not.toContain('button pointerup');
    document.upFire(pointer(5000, 5000));
    expect(received).toEqual(['button pointerdown', 'parent pointerdown', 'button pointerup', 'parent pointerup']);
});

it.each([['upFire'], ['cancelFire']] as const)(
    'ends a press and its drag even if a listener of the document stops the release: %s',
    (end) => {
        const refuse = (event: GuiEvent) => {
            event.stopPropagation = true;
        };
        document.downFire(pointer(150, 150));
        document.addCapEventListener('pointerup', refuse);
        // Although the release is refused, button and parent get their `pointerup`. The move that
        // follows finds no record of the pointer, so no `pointermove` shows up in `received`.
        document[end](pointer(450, 450));
        document.moveFire(pointer(300, 300));
        expect(received).toEqual(['button pointerdown', 'parent pointerdown', 'button pointerup', 'parent pointerup']);
        expect(document.eventMgr.isDown).toBe(false);
    },
);

it('sends moves from 30 units on, to the element where the press began', () => {
    const moves: GuiEvent[] = [];
    // Copies each event, because the manager keeps changing the same object after the listener has
    // returned.
    button.addEventListener('pointermove', (event) => moves.push({ ...event }));
    document.downFire(pointer(150, 150));
    // Exactly 30 units don't count as a move yet. The step to 181 does, but with no earlier move
    // to measure from, its delta is 0. The next one gives 181 - 450 = -269 and 150 - 160 = -10,
    // and still goes to the button.
    document.moveFire(pointer(180, 150));
    expect(moves).toEqual([]);
    document.moveFire(pointer(181, 150));
    document.moveFire(pointer(450, 160));
    expect(moves.map(({ deltaX, deltaY }) => [deltaX, deltaY])).toEqual([
        [0, 0],
        [-269, -10],
    ]);
});

it('reports two fingers as three positions, the last one with the id of the element', () => {
    let places: unknown;
    button.addEventListener('multipointer', ({ pointers }) => {
        places = pointers;
    });
    document.downFire(pointer(150, 150));
    document.downFire(pointer(250, 250, second));
    // Longer than a long tap needs: the second finger has stopped that timer, so no `longTap`
    // appears below.
    vi.advanceTimersByTime(2000);
    document.moveFire(pointer(290, 290, second));
    expect(received).toEqual([
        'button pointerdown',
        'parent pointerdown',
        'button multipointer',
        'parent multipointer',
    ]);
    expect(places).toEqual([
        { x: 150, y: 150, id: 1 },
        { x: 290, y: 290, id: 2 },
        { x: 1, y: 1, id: button.uniqueID },
    ]);
});

it('notifies listeners of the document twice of a press: before and after the element is known', () => {
    const sources: unknown[] = [];
    document.addCapEventListener('pointerdown', ({ source }) => sources.push(source));
    tap();
    expect(sources).toEqual([undefined, button]);
});

it('looks up the element under a stopped move only in debug mode', () => {
    const look = vi.spyOn(document.eventMgr, 'lookupEleByPointer');
    document.addCapEventListener('pointermove', (event) => {
        event.stopPropagation = true;
    });
    document.moveFire(pointer(150, 150));
    expect(look).not.toHaveBeenCalled();
    document.debug = true;
    document.moveFire(pointer(150, 150));
    expect(look).toHaveReturnedWith(button);
    expect(received).toEqual([]);
});

it('lets nothing through while input is blocked, and only the rectangle afterwards', () => {
    // For 100 ms even taps inside the rectangle are dropped. Later (170, 170) lies outside it and
    // stays blocked, while (150, 150) is inside and clicks.
    document.eventLimit.setForbid(100, [0, 0, 160, 160]);
    tap(150, 150, 0);
    expect(received).toEqual([]);
    vi.advanceTimersByTime(100);
    tap(170, 170);
    expect(received).toEqual([]);
    tap();
    expect(received).toContain('button pointerclick');
});

function list(styles: Record<string, string>, path: string, content: Record<string, string>, into: Element = parent) {
    const view = add(document, styles, into);
    add(document, content, view);
    view.setAttribute('scroll_path', path);
    return view;
}

/**
 * `deltaMode` 0 means pixels, 1 lines and 2 pages.
 */
const wheel = (deltaY: number, deltaMode = 0) => pointer(50, 50, { deltaY, deltaX: 0, deltaMode });

it('scrolls by drag up to both ends, and then the list around it', () => {
    const outer = list(at(0, 0, 400, 400), 'y', { width: '400px', height: '1000px' });
    const inner = list(at(0, 0, 300, 300), 'y', { width: '300px', height: '350px' }, outer.firstChild);
    document.layout();
    const drag = (...places: number[]) => {
        document.downFire(pointer(50, places[0]));
        for (const y of places.slice(1)) document.moveFire(pointer(50, y));
        document.upFire(pointer(50, places.at(-1)!));
    };
    // Each first move covers 40 units and only passes the threshold, so scrolling starts with the
    // second. Here 250 to 240 scrolls 10. The next drag asks for 150, but the inner list ends at
    // 350 - 300 = 50, and the rest isn't handed to the outer one. The third starts at that end, so
    // its 50 units go to the outer list.
    drag(290, 250, 240);
    expect([inner.scrollY, outer.scrollY]).toEqual([10, 0]);
    drag(290, 250, 100);
    expect([inner.scrollY, outer.scrollY]).toEqual([50, 0]);
    drag(290, 250, 200);
    expect([inner.scrollY, outer.scrollY]).toEqual([50, 50]);
});

it('scrolls a list with the wheel, also a horizontal one, but not by lines or pages', () => {
    const view = list(at(0, 0, 400, 400), 'x', { width: '1000px', height: '100px' });
    document.layout();
    document.wheelFire(wheel(70));
    document.wheelFire(wheel(70, 1));
    expect(view.scrollX).toBe(70);
    document.wheelFire(wheel(-500));
    expect(view.scrollX).toBe(0);
});

it('keeps scrolling after a drag with smooth behaviour, more and more slowly', () => {
    const view = list({ ...at(0, 0, 400, 400), scrollBehavior: 'smooth' }, 'y', { width: '400px', height: '5000px' });
    document.layout();
    document.downFire(pointer(50, 300));
    for (const y of [260, 250]) document.moveFire(pointer(50, y));
    document.upFire(pointer(50, 250));
    const steps: number[] = [];
    // Forty frames of 16 ms are 640 ms. The last five must not scroll, so the motion has to end
    // within 560 ms.
    for (let i = 0; i < 40; i++) {
        const before = view.scrollY;
        vi.advanceTimersByTime(16);
        document.render();
        steps.push(view.scrollY - before);
    }
    expect(steps.slice(0, 5).every((step, i) => i === 0 || step <= steps[i - 1])).toBe(true);
    expect(steps[0]).toBeGreaterThan(5);
    expect(steps.slice(-5)).toEqual([0, 0, 0, 0, 0]);
});

it('stops smooth scrolling when the list is removed', () => {
    const view = list({ ...at(0, 0, 400, 400), scrollBehavior: 'smooth' }, 'y', { width: '400px', height: '5000px' });
    document.layout();
    document.downFire(pointer(50, 300));
    for (const y of [260, 250]) document.moveFire(pointer(50, y));
    document.upFire(pointer(50, 250));
    view.remove();
    vi.advanceTimersByTime(16);
    document.render();
    expect(document.eventMgr.smoothScrollCallBack).toBeUndefined();
});

it.each<[string, (view: Element, move: () => void) => void]>([
    ['between two moves', (view) => view.remove()],
    [
        'by a listener of a move',
        (view, move) => {
            view.addEventListener('pointermove', () => view.remove());
            move();
        },
    ],
])('ends a drag when its list is removed %s', (_when, close) => {
    const outer = list(at(0, 0, 400, 400), 'y', { width: '400px', height: '1000px' });
    const inner = list(at(0, 0, 300, 300), 'y', { width: '300px', height: '1000px' }, outer.firstChild);
    document.layout();
    document.downFire(pointer(50, 290));
    for (const y of [250, 240]) document.moveFire(pointer(50, y));
    close(inner, () => document.moveFire(pointer(50, 230)));
    // Elements around the removed list were part of the press too, so the move still has somewhere
    // to go. The outer list has 600 units of room, yet must not take over the drag.
    document.moveFire(pointer(50, 200));
    document.upFire(pointer(50, 200));
    expect(outer.scrollY).toBe(0);
});
