import { beforeEach, expect, test, vi } from 'vitest';
import { ZUSYS } from 'zu_sys/index';
import { addNativeEventListener, MoveLimit } from './event';
import { makeGesture } from './gesture';
import { VNode } from './node';

type Place = [x: number, y: number];

/** Passes touches to a recogniser and returns the gestures that it reports. */
function play(type: string, steps: [kind: string, time: number, ...fingers: Place[]][]) {
    const reported: Record<string, unknown>[] = [];
    const { listeners = [], ...first } = makeGesture(type, ((gesture: never) => reported.push(gesture)) as never)!;
    for (const [kind, timeStamp, ...fingers] of steps) {
        const touches = fingers.map(([pageX, pageY]) => ({ pageX, pageY }));
        for (const one of [first, ...listeners])
            if (one.type === `touch${kind}`) one.listener({ timeStamp, touches } as never);
    }
    return reported;
}

beforeEach(() => {
    vi.spyOn(ZUSYS.Env, 'get').mockReturnValue({ type: 'phone' });
});

test('a tap is short and stays where it began', () => {
    const tap = (time: number, ...moves: Place[]) =>
        play('tap', [
            ['start', 0, [5, 5]],
            ...moves.map((to) => ['move', 10, to] as ['move', number, Place]),
            ['end', time],
        ]);
    expect([tap(599).length, tap(600).length, tap(50, [30, 5]).length, tap(50, [5, 5], [9, 9]).length]).toEqual([
        1, 0, 0, 1,
    ]);
    expect(
        play('tap', [
            ['start', 0, [5, 5], [9, 9]],
            ['end', 10],
        ]),
    ).toEqual([]);
});

test('two taps at one place make a double tap', () => {
    const second = (time: number, at: Place) =>
        play('dbltap', [
            ['start', 0, [5, 5]],
            ['end', 50],
            ['start', time, at],
            ['end', time + 50],
        ]).length;
    expect([second(200, [8, 8]), second(700, [8, 8]), second(200, [40, 8])]).toEqual([1, 0, 0]);
    const pinch = [
        ['start', 0, [5, 5], [9, 9]],
        ['end', 50],
    ] as Parameters<typeof play>[1];
    expect(play('dbltap', pinch)).toEqual([]);
});

test('a long tap is reported while the finger is still down', () => {
    vi.useFakeTimers();
    const held = play('longtap', [['start', 100, [5, 5]]]);
    const left = play('longtap', [
        ['start', 100, [5, 5]],
        ['end', 300],
    ]);
    vi.advanceTimersByTime(800);
    expect(held).toMatchObject([{ x: 5, y: 5, timeStamp: 900, startTime: 100 }]);
    expect(left).toEqual([]);
    vi.useRealTimers();
});

test('a move reports its start, its steps and whether it ended in a swipe', () => {
    const reported = play('move', [
        ['start', 0, [0, 0]],
        ['move', 10, [10, 0]],
        ['move', 20, [20, 0]],
        ['move', 30, [90, 0]],
        ['end', 40],
    ]);
    expect(reported.map(({ subType }) => subType)).toEqual(['start', 'keep', 'over']);
    expect(reported[2]).toMatchObject({ x: 90, startX: 20, lastX: 20, swipe: true });
});

test('a long movement of the mouse is no swipe, whatever its last step', () => {
    vi.spyOn(ZUSYS.Env, 'get').mockReturnValue(undefined);
    const swipes = (time: number) => {
        const reported: Record<string, unknown>[] = [];
        const { listeners = [], ...first } = makeGesture('move', ((gesture: never) =>
            reported.push(gesture)) as never)!;
        const steps: [kind: string, time: number, x: number][] = [
            ['mousedown', 0, 0],
            ['mousemove', 10, MoveLimit + 1],
            ['mousemove', time - 1, 200],
            ['mouseup', time, 200],
        ];
        for (const [type, timeStamp, pageX] of steps) {
            for (const one of [first, ...listeners]) {
                if (one.type === type) one.listener({ timeStamp, pageX, pageY: 0 } as never);
            }
        }
        return reported.map(({ subType, lastX, swipe }) => [subType, lastX, swipe]);
    };
    const start = MoveLimit + 1;
    expect(swipes(50)).toEqual([
        ['start', start, undefined],
        ['keep', start, undefined],
        ['over', start, true],
    ]);
    expect(swipes(500).at(-1)).toEqual(['over', start, false]);
});

test('"cap-" adds capturing listeners, and those of "hashchange" to the page', () => {
    const node = new VNode({ tag: 'div' }, undefined, 0);
    node.widget = { notify: () => true } as never;
    const element = new EventTarget();
    const add = vi.spyOn(element, 'addEventListener');
    const remove = vi.spyOn(element, 'removeEventListener');
    const page = vi.spyOn(ZUSYS.event, 'addListener');
    for (const name of ['cap-pointerdown', 'on-pointerdown', 'cap-hashchange']) {
        addNativeEventListener(node, element as never, name, name.slice(0, name.indexOf('-') + 1), 'press');
    }
    addNativeEventListener(node, element as never, 'cap-pointerdown', 'cap-');
    expect(add.mock.calls.map(([type, , isEarly]) => [type, isEarly])).toEqual([
        ['pointerdown', true],
        ['pointerdown', false],
    ]);
    expect(remove.mock.calls.map(([type, , isEarly]) => [type, isEarly])).toEqual([['pointerdown', true]]);
    expect(page).toHaveBeenCalledWith('hashchange', expect.any(Function));
});

test('two fingers scale and rotate', () => {
    const reported = play('rotsal', [
        ['start', 0, [0, 0], [100, 0]],
        ['move', 10, [0, 0], [150, 0]],
        ['move', 20, [0, 0], [0, 200]],
        ['end', 30],
    ]);
    expect(reported.map(({ subType }) => subType)).toEqual(['start', 'keep', 'over']);
    expect(reported[1]).toMatchObject({ scale: 2, angle: 90, startDist: 100, xx2: 0, yy2: 200 });
});
