/** Easing function: maps the elapsed share of the duration to the share of the change. Maps 0 to 0 and 1 to 1. */
export type Easing = (t: number) => number;

/** Returns the value at time `t` of an animation from one number to another. */
export function calcTween(t: number, from: number, to: number, duration: number, easing: Easing): number {
    // `t` isn't limited, so times past the duration pass a share above 1 to the easing. Halfway
    // from 0 to 8 with `quadInTween`, the result is 2.
    return from + (to - from) * easing(t / duration);
}

/**
 * Plays a curve backwards and upside down: for `quadInTween`, 0.25 gives 1 - 0.75 ** 2 = 0.4375.
 */
const outOf =
    (begin: Easing): Easing =>
    (t) =>
        1 - begin(1 - t);
/**
 * Squeezes the curve into the first half and its mirror image into the second. Both meet at 0.5
 * because `begin(1)` is 1.
 */
const inOutOf =
    (begin: Easing): Easing =>
    (t) =>
        t < 0.5 ? begin(2 * t) / 2 : 1 - begin(2 - 2 * t) / 2;

export const linearTween: Easing = (t) => t;

export const quadInTween: Easing = (t) => t * t;
export const quadOutTween = outOf(quadInTween);
export const quadInOutTween = inOutOf(quadInTween);

export const cubicInTween: Easing = (t) => t ** 3;
export const cubicOutTween = outOf(cubicInTween);
export const cubicInOutTween = inOutOf(cubicInTween);

export const quartInTween: Easing = (t) => t ** 4;
export const quartOutTween = outOf(quartInTween);
export const quartInOutTween = inOutOf(quartInTween);

export const quintInTween: Easing = (t) => t ** 5;
export const quintOutTween = outOf(quintInTween);
export const quintInOutTween = inOutOf(quintInTween);

export const sinInTween: Easing = (t) => 1 - Math.cos((t * Math.PI) / 2);
export const sinOutTween = outOf(sinInTween);
export const sinInOutTween = inOutOf(sinInTween);

/**
 * The power is still about 0.001 at 0, so the start needs its own case.
 */
export const expInTween: Easing = (t) => (t === 0 ? 0 : 2 ** (10 * (t - 1)));
export const expOutTween = outOf(expInTween);
export const expInOutTween = inOutOf(expInTween);

/**
 * The limit keeps the root from becoming NaN for t above 1.
 */
export const circInTween: Easing = (t) => 1 - Math.sqrt(Math.max(0, 1 - t * t));
export const circOutTween = outOf(circInTween);
export const circInOutTween = inOutOf(circInTween);

const elasticIn =
    (period: number): Easing =>
    (t) =>
        t === 0 || t === 1 ? t : -(2 ** (10 * (t - 1))) * Math.sin(((t - 1 - period / 4) * 2 * Math.PI) / period);
export const elasticInTween = elasticIn(0.3);
export const elasticOutTween = outOf(elasticInTween);
export const elasticInOutTween = inOutOf(elasticIn(0.45));

const OVERSHOOT = 1.70158;
/**
 * Dips below 0 first, with the default overshoot until t is about 0.63.
 */
const backIn =
    (overshoot: number): Easing =>
    (t) =>
        t * t * ((overshoot + 1) * t - overshoot);
/**
 * An overshoot of 0 counts as omitted and selects the default.
 */
export const backInTween = (t: number, overshoot?: number) => backIn(overshoot || OVERSHOOT)(t);
export const backOutTween = (t: number, overshoot?: number) => outOf(backIn(overshoot || OVERSHOOT))(t);
export const backInOutTween = (t: number, overshoot?: number) => inOutOf(backIn((overshoot || OVERSHOOT) * 1.525))(t);

/** Parabolas of the bounces: [end time, time of the vertex, value at the vertex]. */
const BOUNCES = [
    [1 / 2.75, 0, 0],
    [2 / 2.75, 1.5 / 2.75, 0.75],
    [2.5 / 2.75, 2.25 / 2.75, 0.9375],
    [Number.POSITIVE_INFINITY, 2.625 / 2.75, 0.984375],
];
export const bounceOutTween: Easing = (t) => {
    // Picks the first parabola that ends after t; for 0.5 that is the second, giving 0.015625 +
    // 0.75. The infinite last end covers t = 1.
    const [, middle, height] = BOUNCES.find(([end]) => t < end) as number[];
    return 7.5625 * (t - middle) ** 2 + height;
};
/**
 * The bounce is defined by its out form, and mirroring that gives the in form.
 */
export const bounceInTween = outOf(bounceOutTween);
export const bounceInOutTween = inOutOf(bounceInTween);
