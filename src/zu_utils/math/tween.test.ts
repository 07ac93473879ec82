/*
 * Tests the curves of `./tween` together: first the ends and the smoothness of each, then single
 * points against formulas written out in full.
 */
import { expect, test } from 'vitest';
import * as tween from './tween';

/**
 * Whatever else the module exports is taken for a curve, so new easings are covered without a
 * change here.
 */
const { calcTween, ...curves } = tween;

test.each(Object.entries(curves))('%s begins at 0, ends at 1 and has no gap', (_name, curve) => {
    expect(curve(0)).toBeCloseTo(0, 9);
    expect(curve(1)).toBeCloseTo(1, 9);
    for (let t = 0; t < 0.9995; t += 0.001) expect(Math.abs(curve(t + 0.001) - curve(t))).toBeLessThan(0.07);
});

test('the curves match their known formulas', () => {
    const { quadInOutTween, cubicInOutTween, bounceOutTween, backOutTween, elasticOutTween } = curves;
    expect(quadInOutTween(0.75)).toBeCloseTo(-0.5 * ((1.5 - 1) * (1.5 - 3) - 1), 12);
    expect(cubicInOutTween(0.75)).toBeCloseTo(0.5 * ((1.5 - 2) ** 3 + 2), 12);
    expect(backOutTween(0.5)).toBeCloseTo(0.25 * (2.70158 * -0.5 + 1.70158) + 1, 12);
    expect(bounceOutTween(0.5)).toBeCloseTo(0.765625, 12);
    expect(elasticOutTween(0.15)).toBeCloseTo(1 + 2 ** -1.5 * Math.sin(((0.15 - 0.075) * 2 * Math.PI) / 0.3), 12);
    // A quarter of the time gives 0.0625 of the change: 10 + 10 * 0.0625.
    expect(calcTween(250, 10, 20, 1000, curves.quadInTween)).toBe(10.625);
});
