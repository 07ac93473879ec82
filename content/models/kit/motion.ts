import type { Clip, Path, Track } from './model';
import { TURN, type Vec } from './vector';

const KEYS_A_SECOND = 12;

/** Samples `at` as keyframes over `seconds`. The argument of `at` goes from 0 to 1. */
export function along(part: string, path: Path, seconds: number, at: (t: number) => Vec): Track {
    const steps = Math.max(2, Math.round(seconds * KEYS_A_SECOND));
    const times = Array.from({ length: steps + 1 }, (_, i) => (i / steps) * seconds);
    return { part, path, times, values: times.map((time) => at(time / seconds)) };
}

export const clip = (name: string, ...tracks: Track[]): Clip => ({ name, tracks });

export const evenly = (size: number): Vec => [size, size, size];

/** Moves up and down once in the clip. */
export const bob = (part: string, seconds: number, [x, y, z]: Vec, height: number): Track =>
    along(part, 'translation', seconds, (t) => [x, y + height * (0.5 - 0.5 * Math.cos(t * TURN)), z]);

/** Grows and shrinks a little, once in the clip. */
export const breathe = (part: string, seconds: number, by: number): Track =>
    along(part, 'scale', seconds, (t) => evenly(1 + by * Math.sin(t * TURN)));

/** Scale of something that pops up: it grows from almost 0, overshoots, and settles at 1. */
export const popped = (t: number): number => {
    const back = t - 1;
    return Math.max(0.001, 1 + 2.7 * back ** 3 + 1.7 * back ** 2);
};

/** Scale of something that pops up at the start and has disappeared at the end. */
export const comeAndGo = (t: number): number =>
    t < 0.25 ? popped(t / 0.25) : t > 0.7 ? Math.max(0.001, 1 - (t - 0.7) / 0.3) : 1;
