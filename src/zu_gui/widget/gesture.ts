import { ZUSYS } from 'zu_sys/index';
import type { ListenerRecord, NativeListener } from './node_data';

/** Distance in CSS pixels, horizontally or vertically, beyond which a tap becomes a move. */
export const MoveLimit = 15;
/** A tap must be shorter than this, in milliseconds. */
export const TapTime = 600;
/** Maximum time from the first tap to the second touch, in milliseconds. */
export const DblTapTime = 600;
export const LongTapTime = 800;
export const SwipeSpeed = 90000;
/** Milliseconds within which a swipe must end after its last `touchmove`, or after the start of a move by mouse. */
export const SwipeTime = 100;

type Point = { x: number; y: number };

/** Common form of touch and mouse events: the time, and the position of each finger. */
interface Input {
    native: unknown;
    time: number;
    fingers: Point[];
}

type Gesture = Point & { type: string; native: unknown; timeStamp: number } & Record<string, unknown>;
type Notify = (gesture: Gesture) => void;
type Steps = Partial<Record<'start' | 'move' | 'end' | 'cancel', (input: Input) => void>>;

const isFar = (a: Point, b: Point) => Math.abs(a.x - b.x) > MoveLimit || Math.abs(a.y - b.y) > MoveLimit;
const singleFinger = (input: Input) => (input.fingers.length === 1 ? input.fingers[0] : undefined);
const gestureOf = (type: string, { native, time }: Input, at: Point, more = {}): Gesture => ({
    type,
    native,
    timeStamp: time,
    x: at.x,
    y: at.y,
    ...more,
});

function tap(notify: Notify): Steps {
    let start: { at: Point; time: number } | undefined;
    const drop = () => {
        start = undefined;
    };
    return {
        start(input) {
            const at = singleFinger(input);
            start = at && { at, time: input.time };
        },
        move(input) {
            const at = singleFinger(input);
            if (start && (!at || isFar(at, start.at))) drop();
        },
        end(input) {
            if (start && input.time < start.time + TapTime) notify(gestureOf('tap', input, start.at));
            drop();
        },
        cancel: drop,
    };
}

enum Taps {
    idle,
    firstDown,
    firstDone,
    secondDown,
}

function dbltap(notify: Notify): Steps {
    let state = Taps.idle;
    let start: { at: Point; time: number };
    let doneTime = 0;
    const drop = () => {
        state = Taps.idle;
    };
    return {
        start(input) {
            const at = singleFinger(input);
            const isSecond = state === Taps.firstDone;
            const isLate = isSecond && (!at || input.time > doneTime + DblTapTime || isFar(at, start.at));
            if (!at || isLate) {
                drop();
                return;
            }
            state = isSecond ? Taps.secondDown : Taps.firstDown;
            start = { at, time: input.time };
        },
        move(input) {
            const at = singleFinger(input);
            if (!at || (state >= Taps.firstDone && isFar(at, start.at))) drop();
        },
        end(input) {
            if (state === Taps.idle) return;
            const isQuick = input.time < start.time + TapTime;
            if (state === Taps.secondDown && isQuick) notify(gestureOf('dbltap', input, start.at));
            if (state === Taps.firstDown && isQuick) {
                state = Taps.firstDone;
                doneTime = input.time;
            } else drop();
        },
        cancel: drop,
    };
}

function longtap(notify: Notify): Steps {
    let timer: ReturnType<typeof setTimeout> | undefined;
    let begun: Point | undefined;
    const drop = () => {
        clearTimeout(timer);
        begun = undefined;
    };
    return {
        start(input) {
            drop();
            const at = singleFinger(input);
            if (!at) return;
            begun = at;
            const longTapInput = { ...input, time: input.time + LongTapTime };
            timer = setTimeout(
                () => notify(gestureOf('longtap', longTapInput, at, { startTime: input.time })),
                LongTapTime,
            );
        },
        move(input) {
            const at = singleFinger(input);
            if (begun && (!at || isFar(at, begun))) drop();
        },
        end: drop,
        cancel: drop,
    };
}

/** Recognises moves, and reports at their end whether they were swipes. */
function move(notify: Notify, isTouch: boolean): Steps {
    let start: (Point & { time: number }) | undefined;
    let last: Point & { time: number };
    let now: Point & { time: number };
    let isMoving = false;
    const report = (subType: string, input: Input, more = {}) =>
        notify(
            gestureOf('move', input, now, {
                subType,
                startTime: start!.time,
                startX: start!.x,
                startY: start!.y,
                lastTime: last.time,
                lastX: last.x,
                lastY: last.y,
                ...more,
            }),
        );
    const drop = (input: Input) => {
        if (isMoving) report('cancel', input);
        start = undefined;
        isMoving = false;
    };
    const isSwipe = (time: number) => {
        const passed = time - last.time;
        const distance = (now.x - last.x) ** 2 + (now.y - last.y) ** 2;
        return passed < SwipeTime && distance > (SwipeSpeed * passed) / 1000;
    };
    return {
        start(input) {
            const at = singleFinger(input);
            if (!at) {
                drop(input);
                return;
            }
            start = { ...at, time: input.time };
            last = start;
            now = start;
        },
        move(input) {
            const at = singleFinger(input);
            if (!start || !at) return;
            if (isTouch) last = { ...now, time: input.time };
            now = { ...at, time: input.time };
            if (isMoving) report('keep', input);
            else if (isFar(now, start)) {
                isMoving = true;
                if (!isTouch) last = now;
                start = { ...now, time: start.time };
                report('start', input);
            }
        },
        end(input) {
            if (isMoving) report('over', input, { swipe: isSwipe(input.time) });
            start = undefined;
            isMoving = false;
        },
        cancel: drop,
    };
}

/** Recognises two fingers that rotate and scale. */
function rotsal(notify: Notify): Steps {
    let start: { fingers: Point[]; vector: Point; dist: number; time: number } | undefined;
    let last: Gesture | undefined;
    const between = ([a, b]: Point[]): Point => ({ x: a.x - b.x, y: a.y - b.y });
    const lengthOf = ({ x, y }: Point) => Math.hypot(x, y);
    const measure = (input: Input): Gesture => {
        const { fingers, vector, dist: startDist, time } = start!;
        const [a, b] = input.fingers;
        const now = between(input.fingers);
        const dist = lengthOf(now);
        const direction = vector.x * now.y - vector.y * now.x;
        const cosine = (vector.x * now.x + vector.y * now.y) / (startDist * dist);
        const angle = startDist && dist ? (Math.acos(Math.max(-1, Math.min(1, cosine))) * 180) / Math.PI : 0;
        return gestureOf(
            'rotsal',
            input,
            { x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 },
            {
                ...{ dist, scale: dist / startDist, direction, angle, startTime: time, startDist },
                ...{ x1: fingers[0].x, y1: fingers[0].y, x2: fingers[1].x, y2: fingers[1].y },
                ...{ xx1: a.x, yy1: a.y, xx2: b.x, yy2: b.y },
            },
        );
    };
    const finish = (subType: string, input: Input) => {
        if (last) notify({ ...last, native: input.native, timeStamp: input.time, subType });
        start = undefined;
        last = undefined;
    };
    const cancel = (input: Input) => finish('cancel', input);
    return {
        start(input) {
            if (input.fingers.length < 2) {
                cancel(input);
                return;
            }
            const fingers = input.fingers.slice(0, 2);
            const vector = between(fingers);
            start = { fingers, vector, dist: lengthOf(vector), time: input.time };
        },
        move(input) {
            if (!start) return;
            if (input.fingers.length < 2) {
                cancel(input);
                return;
            }
            const moved = start.fingers.reduce((sum, { x, y }, i) => {
                const at = input.fingers[i];
                return sum + Math.abs(at.x - x) + Math.abs(at.y - y);
            }, 0);
            if (!last && moved <= MoveLimit) return;
            const subType = last ? 'keep' : 'start';
            last = measure(input);
            notify({ ...last, subType });
        },
        end: (input) => finish('over', input),
        cancel,
    };
}

const down = (notify: Notify): Steps => ({
    start: (input) => notify(gestureOf('down', input, input.fingers[0])),
});
const up = (notify: Notify): Steps => ({
    end: (input) => notify(gestureOf('up', input, input.fingers[0] ?? { x: 0, y: 0 })),
});

const gestures: Record<string, (notify: Notify, isTouch: boolean) => Steps> = {
    tap,
    dbltap,
    longtap,
    move,
    rotsal,
    down,
    up,
};

const touches = { start: 'touchstart', move: 'touchmove', end: 'touchend', cancel: 'touchcancel' };
const mouse = { start: 'mousedown', move: 'mousemove', end: 'mouseup' };
/** Gestures for which a mouse has its own events. */
const mouseEvents: Record<string, string> = { tap: 'click', dbltap: 'dblclick' };

type PageInput = {
    timeStamp: number;
    touches?: ArrayLike<{ pageX: number; pageY: number }>;
    pageX: number;
    pageY: number;
};

function readInput(native: PageInput): Input {
    const places = native.touches ? Array.from(native.touches) : [native];
    return { native, time: native.timeStamp, fingers: places.map(({ pageX, pageY }) => ({ x: pageX, y: pageY })) };
}

/** Returns the listeners that recognise a gesture; undefined for other events, and for "rotsal" with a mouse. */
export function makeGesture(type: string, handler: NativeListener): ListenerRecord | undefined {
    const recognise = gestures[type];
    if (!recognise) return undefined;
    const notify = handler as unknown as Notify;
    const isTouch = Boolean(ZUSYS.Env.get('device'));
    if (!isTouch && type === 'rotsal') return undefined;
    if (!isTouch && mouseEvents[type]) {
        const listener = (event: unknown) => {
            const input = readInput(event as PageInput);
            notify(gestureOf(type, input, input.fingers[0]));
        };
        return { type: mouseEvents[type], listener, handler };
    }
    const steps = recognise(notify, isTouch);
    const kinds: Record<string, string> = isTouch ? touches : mouse;
    const bound = Object.entries(steps)
        .filter(([step]) => kinds[step])
        .map(([step, take]) => ({
            type: kinds[step],
            listener: (event: unknown) => take(readInput(event as PageInput)),
        }));
    const [{ type: firstType, listener }, ...listeners] = bound;
    return { type: firstType, listener, handler, listeners };
}
