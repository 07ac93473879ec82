import type { Game } from '../../tests/game';

export type Figures = Record<string, number | string>;

export interface Measurement {
    name: string;
    run: () => Promise<Figures> | Figures;
    /** Measured in the running game, in a browser. */
    play?: (game: Game) => Promise<Figures>;
}

export const measurements: Measurement[] = [];

const warmTime = 200;
const wholeTime = 1000;

const timeOf = (work: () => unknown, times: number) => {
    const start = performance.now();
    for (let i = 0; i < times; i++) work();
    return performance.now() - start;
};

const round = (value: number) => Number(value.toPrecision(3));

/** Measures one piece of work in Node: how long it takes, and how often a second it can be done. */
export const measure = (name: string, work: () => unknown) => {
    const run = () => {
        let times = 1;
        while (timeOf(work, times) < warmTime / 4) times *= 2;
        const rounds: number[] = [];
        const end = performance.now() + wholeTime;
        do rounds.push(timeOf(work, times) / times);
        while (performance.now() < end);
        rounds.sort((a, b) => a - b);
        const middle = rounds[rounds.length >> 1];
        return { 'µs each': round(middle * 1000), 'times a second': Math.round(1000 / middle) };
    };
    measurements.push({ name, run });
};

/** For measurements that count by themselves: `run` gives the figures. */
export const measureBy = (name: string, run: Measurement['run']) => {
    measurements.push({ name, run });
};

/** Measures the game in a browser: `play` gets the opened page and gives the figures. */
export const measureGame = (name: string, play: (game: Game) => Promise<Figures>) => {
    measurements.push({ name, run: () => ({}), play });
};
