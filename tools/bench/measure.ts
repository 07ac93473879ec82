import type { Game } from '../../tests/game';

export type Figures = Record<string, number | string>;

export interface Measurement {
    name: string;
    run: () => Promise<Figures> | Figures;
    /** Measurement in a browser, which replaces `run`. */
    play?: (game: Game) => Promise<Figures>;
}

export const measurements: Measurement[] = [];

const WARM_UP_MS = 200;
const MEASURING_MS = 1000;

const timeOf = (work: () => unknown, times: number) => {
    const start = performance.now();
    for (let i = 0; i < times; i++) work();
    return performance.now() - start;
};

const round = (value: number) => Number(value.toPrecision(3));

/** Registers a measurement in Node.js: how long `work` takes, and how many times a second it can run. */
export const measure = (name: string, work: () => unknown) => {
    const run = () => {
        let times = 1;
        while (timeOf(work, times) < WARM_UP_MS / 4) times *= 2;
        const rounds: number[] = [];
        const end = performance.now() + MEASURING_MS;
        do rounds.push(timeOf(work, times) / times);
        while (performance.now() < end);
        rounds.sort((a, b) => a - b);
        const middle = rounds[rounds.length >> 1];
        return { 'µs each': round(middle * 1000), 'times a second': Math.round(1000 / middle) };
    };
    measurements.push({ name, run });
};

/** Registers a measurement whose `run` returns the figures itself. */
export const measureBy = (name: string, run: Measurement['run']) => {
    measurements.push({ name, run });
};

/** Registers a measurement in a browser: `play` receives the opened game and returns the figures. */
export const measureGame = (name: string, play: (game: Game) => Promise<Figures>) => {
    measurements.push({ name, run: () => ({}), play });
};
