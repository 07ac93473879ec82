/*
 * Offers the `Math` constants and functions as fields of an instance, next to a `clamp` and a
 * random generator that belongs to this instance. `clone` has to carry over just the generator,
 * since a new instance fills the other fields by itself.
 */
import { Rand } from 'zu_utils/math/rand';
import { cloneObject } from 'zu_utils/util/clone';

/** Mathematical functions and random numbers. Behaviour trees can call the functions by name. */
export class Calc {
    E = Math.E;
    LN2 = Math.LN2;
    LN10 = Math.LN10;
    LOG2E = Math.LOG2E;
    LOG10E = Math.LOG10E;
    PI = Math.PI;
    SQRT1_2 = Math.SQRT1_2;
    SQRT2 = Math.SQRT2;

    abs = Math.abs;
    acos = Math.acos;
    acosh = Math.acosh;
    asin = Math.asin;
    asinh = Math.asinh;
    atan = Math.atan;
    atanh = Math.atanh;
    atan2 = Math.atan2;
    cbrt = Math.cbrt;
    ceil = Math.ceil;
    cos = Math.cos;
    cosh = Math.cosh;
    exp = Math.exp;
    floor = Math.floor;
    fround = Math.fround;
    hypot = Math.hypot;
    imul = Math.imul;
    log = Math.log;
    log1p = Math.log1p;
    log10 = Math.log10;
    log2 = Math.log2;
    max = Math.max;
    min = Math.min;
    pow = Math.pow;
    round = Math.round;
    sign = Math.sign;
    sin = Math.sin;
    sinh = Math.sinh;
    sqrt = Math.sqrt;
    tan = Math.tan;
    tanh = Math.tanh;
    trunc = Math.trunc;

    rand = new Rand();

    /**
     * The upper bound is applied last, so it wins if the bounds are crossed: `clamp(5, 8, 3)`
     * first gives 8, then 3. NaN stays NaN.
     */
    clamp(value: number, low: number, high: number) {
        return Math.min(Math.max(low, value), high);
    }

    /** The copy continues with the same random numbers, independently of the original. */
    clone() {
        const copy = new Calc();
        // Assigning `this.rand` itself would let each draw from one instance advance the other.
        copy.rand = cloneObject(this.rand);
        return copy;
    }
}
