/*
 * Provides mutable counterparts of the length and vector tuples, for code that interpolates into
 * an object it already has. The `cloneFrom` functions create independent objects, the tuple
 * versions convert from plain arrays, and each `mix` overwrites and returns its `out` argument.
 */
import { LengthUnitType } from './enum';
import {
    type ILengthVector2,
    type IVector2,
    mixILengthData,
    mixILengthVector2,
    mixIVector2,
    mixNumber,
} from './style_motion';
import type { ILengthData } from './style_values';

/** A mutable length, so that `mix` can write its result into an existing object. */
export class LengthData {
    constructor(
        public _t: LengthUnitType = LengthUnitType.Pixel,
        public _d = 0,
    ) {}

    get value(): ILengthData {
        // Builds a new tuple on each access, so changing the result doesn't change this object.
        return [this._t, this._d];
    }

    clone() {
        return new LengthData(this._t, this._d);
    }

    cloneILengthData(): ILengthData {
        return this.value;
    }

    static Zero = () => new LengthData();
    static cloneFrom = (from: LengthData) => from.clone();
    static cloneFromILengthData = ([unit, value]: ILengthData) => new LengthData(unit, value);
    static mixILengthData = mixILengthData;

    /** Writes the interpolated value to `out`, which keeps its unit. */
    static mix(p: number, a: LengthData, b: LengthData, out: LengthData) {
        // Mixes the bare numbers without converting units, so `a`, `b` and `out` should share one
        // unit.
        out._d = mixNumber(p, a._d, b._d);
        return out;
    }
}

export class Vector2 {
    constructor(
        public x = 0,
        public y = 0,
    ) {}

    static cloneFrom = ({ x, y }: Vector2) => new Vector2(x, y);
    static cloneFromIVector2 = ([x, y]: IVector2) => new Vector2(x, y);
    static mixIVector2 = mixIVector2;

    static mix(p: number, a: Vector2, b: Vector2, out: Vector2) {
        // Each axis reads just its own inputs, so `out` may be the same object as `a` or `b`.
        out.x = mixNumber(p, a.x, b.x);
        out.y = mixNumber(p, a.y, b.y);
        return out;
    }
}

export class LengthVector2 {
    constructor(
        public x = new LengthData(),
        public y = new LengthData(),
    ) {}

    static Zero = () => new LengthVector2();
    /**
     * Clones both lengths. Sharing them would let a later `mix` into the copy change the original.
     */
    static cloneFrom = ({ x, y }: LengthVector2) => new LengthVector2(x.clone(), y.clone());
    static cloneFromILengthVector2 = ([x, y]: ILengthVector2) =>
        new LengthVector2(LengthData.cloneFromILengthData(x), LengthData.cloneFromILengthData(y));
    static mixILengthVector2 = mixILengthVector2;

    static mix(p: number, a: LengthVector2, b: LengthVector2, out: LengthVector2) {
        // Writes into the lengths that `out` already holds instead of replacing them, so
        // references to them stay valid.
        LengthData.mix(p, a.x, b.x, out.x);
        LengthData.mix(p, a.y, b.y, out.y);
        return out;
    }
}
