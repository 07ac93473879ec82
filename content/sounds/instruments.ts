import { type Partial, pitch, struck, type Wave } from './kit';

const play =
    (partials: readonly Partial[]) =>
    (note: string, seconds: number): Wave =>
        struck(pitch(note), seconds, partials);

export const kalimba = play([
    [1, 1, 0.55],
    [2, 0.12, 0.3],
    [5.4, 0.08, 0.05],
]);

export const marimba = play([
    [1, 1, 0.28],
    [3.93, 0.18, 0.07],
    [9.2, 0.05, 0.02],
]);

export const glockenspiel = play([
    [1, 1, 0.5],
    [2.76, 0.25, 0.2],
    [5.4, 0.1, 0.08],
]);

export const ukulele = play([
    [1, 1, 0.42],
    [2, 0.42, 0.3],
    [3, 0.2, 0.2],
    [4, 0.1, 0.14],
    [5, 0.05, 0.1],
]);

/** School bell. */
export const chime = play([
    [0.5, 0.18, 1.1],
    [1, 0.8, 0.95],
    [2, 0.5, 0.7],
    [3.01, 0.25, 0.45],
    [4.17, 0.14, 0.25],
]);

export const bass = play([
    [1, 1, 0.5],
    [2, 0.2, 0.25],
]);
