import { Pool } from 'zu_common/scene/util/pool';
import type { Walk } from 'zu_common/scene/util/walk';
import * as tween from 'zu_utils/math/tween';
import { Component, NumComponent, writeNotify } from 'zu_utils/util/ecs';

const easings = tween as unknown as Partial<Record<string, tween.Easing>>;

/** Heap order: earliest first. */
export const nextTimeCmp = (a: { nextTime: number }, b: { nextTime: number }) => a.nextTime - b.nextTime;

export function distance2(a: ArrayLike<number>, b: ArrayLike<number>): number {
    let sum = 0;
    for (let k = 0; k < a.length; k++) sum += (a[k] - b[k]) ** 2;
    return sum;
}

/**
 * Position of an entity. The array is changed in place while the entity moves: copy it before keeping it. Steps that no
 * listener needs can be skipped; reading `value` then computes the position.
 */
export class PositionC extends Component {
    private static readonly pool = new Pool(() => new PositionC());
    /** Set while the entity is moving. */
    walk: Walk | undefined;
    private _value = [0, 0, 0];

    constructor(value = [0, 0, 0]) {
        super();
        this._value = value;
    }

    static create(value = [0, 0, 0]): PositionC {
        const made = PositionC.pool.take();
        made._value = value;
        return made;
    }

    get value() {
        this.walk?.catchUp();
        return this._value;
    }

    set value(value: number[]) {
        this.walk?.wakeUp();
        this._value = value;
        this.__notify__?.modifyEvent(this.__id__ as number, 'value');
    }

    /** The stored position. Reading it doesn't compute skipped steps. */
    get stored() {
        return this._value;
    }

    clone() {
        return new PositionC([...this.value]);
    }

    override recycle() {
        this._value = [0, 0, 0];
        PositionC.pool.give(this);
    }
}

/**
 * Direction of an entity. A movement sets it to the vector from the end of the current leg back to its start, not
 * normalised. Steps that no listener needs can be skipped; reading `value` then computes the direction.
 */
export class DirectionC extends Component {
    private static readonly pool = new Pool(() => new DirectionC());
    /** Set while the entity is moving. */
    walk: Walk | undefined;
    private _value = [0, 0, 0];

    constructor(value = [0, 0, 0]) {
        super();
        this._value = value;
    }

    static create(value = [0, 0, 0]): DirectionC {
        const made = DirectionC.pool.take();
        made._value = value;
        return made;
    }

    get value() {
        this.walk?.catchUp();
        return this._value;
    }

    set value(value: number[]) {
        this.walk?.catchUp();
        this._value = value;
        this.__notify__?.modifyEvent(this.__id__ as number, 'value');
    }

    /** Copies the direction of the current leg of `move` without notifying listeners. */
    follow(move: MoveC) {
        this._value.length = move.cur.end.length;
        move.getDirection(this._value);
    }

    clone() {
        return new DirectionC([...this.value]);
    }

    override recycle() {
        this._value = [0, 0, 0];
        DirectionC.pool.give(this);
    }
}

export class SpeedC extends NumComponent {
    private static readonly pool = new Pool(() => new SpeedC());
    @writeNotify moving = false;

    static override create(value = 0): SpeedC {
        const made = SpeedC.pool.take();
        made._value = value;
        return made;
    }

    override clone() {
        const copy = new SpeedC();
        copy._value = this._value;
        copy.moving = this.moving;
        return copy;
    }

    override recycle() {
        this._value = 0;
        this.moving = false;
        SpeedC.pool.give(this);
    }
}

const findEasing = (easing: string | tween.Easing) =>
    typeof easing === 'string' ? (easings[easing] ?? tween.linearTween) : easing;

/** One straight leg of a movement. Must not be changed, since several entities can share it. */
export class Path {
    private static readonly pool = new Pool(() => new Path([], 0));
    func: tween.Easing;

    constructor(
        public end: readonly number[],
        /** In simulated milliseconds. */
        public duration: number,
        easing: string | tween.Easing = tween.linearTween,
    ) {
        this.func = findEasing(easing);
    }

    static create(end: readonly number[], duration: number, easing: string | tween.Easing = 'linearTween'): Path {
        const made = Path.pool.take();
        made.end = end;
        made.duration = duration;
        made.func = findEasing(easing);
        return made;
    }

    /** Whether the speed on this leg is constant. */
    get isEven() {
        return this.func === tween.linearTween;
    }

    getPos(start: readonly number[], elapsed: number, out: number[]) {
        const { end } = this;
        const share = this.func(elapsed / this.duration);
        for (let k = end.length - 1; k >= 0; k--) out[k] = start[k] + (end[k] - start[k]) * share;
    }

    clone() {
        return new Path([...this.end], this.duration, this.func);
    }

    /** Returns the leg to the pool. Only its creator may call this, once no entity uses the leg any more. */
    recycle() {
        Path.pool.give(this);
    }
}

const NO_LEG = new Path([1, 1, 1], 1);
const ORIGIN: readonly number[] = [0, 0, 0];

/** Movement of an entity: the current leg and those that follow. */
export class MoveC extends Component {
    private static readonly pool = new Pool(() => new MoveC());
    /** Set while the entity is moving. */
    walk: Walk | undefined;
    /** Legs after the current one. Outdated while steps are skipped; `arr` returns the current list. */
    legs: Path[] = [];
    /** When the current leg began, in simulated milliseconds; 0 if there is none. */
    startTime = 0;
    startPos = ORIGIN;
    cur = NO_LEG;

    static create(): MoveC {
        return MoveC.pool.take();
    }

    /** Legs after the current one. If the list is emptied, the current leg still runs to its end. */
    get arr(): Path[] {
        this.walk?.wakeUp();
        return this.legs;
    }

    set arr(legs: Path[]) {
        this.walk?.wakeUp();
        this.legs = legs;
    }

    /** The last of the legs after the current one. Writing appends a leg. */
    get value(): Path | undefined {
        this.walk?.catchUp();
        return this.legs[this.legs.length - 1];
    }

    set value(leg: Path) {
        this.legs.push(leg);
        this.__notify__?.modifyEvent(this.__id__ as number, 'value');
    }

    /** Appends a whole path. Listeners are notified once, not for each leg. */
    append(legs: readonly Path[]) {
        this.legs = this.legs.length === 0 ? legs.slice() : this.legs.concat(legs);
        this.__notify__?.modifyEvent(this.__id__ as number, 'value');
    }

    get isMoving() {
        return this.startTime !== 0;
    }

    add(end: readonly number[], duration: number, easing?: string) {
        this.value = Path.create(end, duration, easing);
    }

    start(time: number, position: readonly number[]) {
        this.walk?.wakeUp();
        const leg = this.legs.shift();
        if (!leg) return;
        this.cur = leg;
        this.startTime = time;
        this.startPos = position;
    }

    stop() {
        this.arr.length = 0;
        this.startTime = 0;
    }

    /** Advances the movement to `time`, writes the position into `out` and returns whether another leg has begun. */
    run(time: number, out: number[]): boolean {
        const first = this.cur;
        let elapsed = time - this.startTime;
        while (elapsed >= this.cur.duration) {
            const next = this.legs.shift();
            if (!next) {
                for (let k = 0; k < this.cur.end.length; k++) out[k] = this.cur.end[k];
                this.startTime = 0;
                return this.cur !== first;
            }
            this.startTime += this.cur.duration;
            this.startPos = this.cur.end;
            this.cur = next;
            elapsed = time - this.startTime;
        }
        this.cur.getPos(this.startPos, elapsed, out);
        return this.cur !== first;
    }

    getDirection(out: number[]) {
        for (let k = 0; k < out.length; k++) out[k] = this.startPos[k] - this.cur.end[k];
    }

    /** Square of the current leg's average speed in units per simulated millisecond; 0 if its duration is 0. */
    getSpeed2(): number {
        const { end, duration } = this.cur;
        return duration === 0 ? 0 : distance2(this.startPos, end) / duration ** 2;
    }

    /**
     * Interrupts this movement with `other`, which must have started already. The remaining legs of this movement
     * follow after those of `other`.
     */
    insert(other: MoveC) {
        this.walk?.wakeUp();
        const { end, duration, func } = this.cur;
        const left = duration - (other.startTime - this.startTime);
        const rest = this.isMoving ? [new Path(end, left, func), ...this.legs] : this.legs;
        this.legs = [...other.arr, ...rest];
        this.cur = other.cur;
        this.startTime = other.startTime;
        this.startPos = other.startPos;
    }

    /** Moves straight to `to` at `speed` units per simulated millisecond, then looks along `facing`. */
    moveBySpeed(speed: number, from: readonly number[], to: readonly number[], facing?: readonly number[]) {
        this.stop();
        this.add(to, Math.sqrt(distance2(from, to)) / speed);
        if (!facing) return;
        this.add(
            to.map((value, k) => value - facing[k]),
            0,
        );
        this.add(to, 0);
    }

    clone() {
        this.walk?.catchUp();
        const copy = new MoveC();
        copy.legs = this.legs.map((leg) => leg.clone());
        copy.startTime = this.startTime;
        copy.startPos = [...this.startPos];
        copy.cur = this.cur.clone();
        return copy;
    }

    override recycle() {
        this.stop();
        this.legs = [];
        this.startPos = ORIGIN;
        this.cur = NO_LEG;
        MoveC.pool.give(this);
    }
}

/** Base class of components that notify an entity. The game defines the type of the value. */
abstract class NotificationC extends Component {
    // biome-ignore lint/suspicious/noExplicitAny: the game defines the type of the value
    @writeNotify value: any;

    constructor(value?: unknown) {
        super();
        this.value = value;
    }

    override recycle() {
        this.value = undefined;
    }
}

/** Notifies an entity of arrivals and departures at the place that it listens to. */
export class AreaEventC extends NotificationC {
    private static readonly pool = new Pool(() => new AreaEventC());

    static create(value?: unknown): AreaEventC {
        const made = AreaEventC.pool.take();
        made.value = value;
        return made;
    }

    override recycle() {
        super.recycle();
        AreaEventC.pool.give(this);
    }
}

export class ActionCmdC extends NotificationC {
    private static readonly pool = new Pool(() => new ActionCmdC());

    static create(value?: unknown): ActionCmdC {
        const made = ActionCmdC.pool.take();
        made.value = value;
        return made;
    }

    override recycle() {
        super.recycle();
        ActionCmdC.pool.give(this);
    }
}
