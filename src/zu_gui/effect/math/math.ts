/*
 * Collects number helpers for effects, with angles in radians.
 */
import { nextPowerOfTwo } from 'zu_utils/math/math';

function isPrimeNumber(n: number): boolean {
    if (n < 2) return false;
    // Trying divisors up to the square root is enough, since a larger one has a smaller partner; 9
    // is still caught, as 3 * 3 <= 9.
    for (let i = 2; i * i <= n; i++) if (n % i === 0) return false;
    return true;
}

export const MathTools = {
    sin: Math.sin,
    cos: Math.cos,
    isPrimeNumber,
    nextPowerOfTwo,
    sin_a_add_b: (sinA: number, cosA: number, b: number) => sinA * Math.cos(b) + cosA * Math.sin(b),
    cos_a_add_b: (sinA: number, cosA: number, b: number) => cosA * Math.cos(b) - sinA * Math.sin(b),
    /** Returns a point on a spiral whose radius equals the angle. */
    polarCoordToCartesian: (turn: number): [x: number, y: number] => [turn * Math.cos(turn), turn * Math.sin(turn)],
};
