import type { Page } from 'playwright-core';
import type { Point, Sight } from './finger';
import { type Between, enterQuickly } from './principal';
import { pass } from './quick_page';

/** Numbers from 0 to 1 that are the same for the same seed. */
const makeDice = (seed: number) => {
    let state = seed;
    return () => {
        state = (state + 0x6d2b79f5) | 0;
        let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
        mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
        return ((mixed ^ (mixed >>> 14)) >>> 0) / 4294967296;
    };
};

const WIDTH = 390;
const HEIGHT = 844;
/** How often something else is done after a tap on the finger. */
const CHANCE = 0.3;
const HOUR = 3600_000;
const SPEECH: Point = [195, 700];

type Dice = () => number;
type Habit = (page: Page, sight: Sight, dice: Dice) => Promise<string>;

/** What players do who don't listen, and how often each thing comes compared to the others. */
const HABITS: [weight: number, Habit][] = [
    [
        6,
        async (page, _sight, dice) => {
            const at: Point = [dice() * WIDTH, dice() * HEIGHT];
            await page.mouse.click(...at);
            return `taps at ${at.map(Math.round)}`;
        },
    ],
    [
        6,
        async (page, { words }, dice) => {
            const word = words[Math.floor(dice() * words.length)];
            if (word) await page.mouse.click(...word.at);
            return `taps "${word?.text}"`;
        },
    ],
    [
        4,
        async (page, { asks, isTalking }) => {
            const at = isTalking || !asks ? SPEECH : asks;
            await page.mouse.click(...at);
            await page.mouse.click(...at);
            return 'taps twice';
        },
    ],
    [
        3,
        async (page, _sight, dice) => {
            await page.mouse.move(dice() * WIDTH, dice() * HEIGHT);
            await page.mouse.down();
            await page.mouse.move(dice() * WIDTH, dice() * HEIGHT, { steps: 4 });
            await page.mouse.up();
            return 'drags';
        },
    ],
    [
        3,
        async (page, _sight, dice) => {
            const seconds = Math.round(dice() < 0.2 ? 800 * dice() : 20 * dice());
            await pass(page, seconds * 1000);
            return `waits ${seconds} s`;
        },
    ],
    [
        1.5,
        async (page) => {
            await page.reload();
            await enterQuickly(page);
            return 'reloads';
        },
    ],
    [
        0.5,
        async (page, _sight, dice) => {
            const hours = Math.ceil(dice() * 30);
            await page.addInitScript((time) => {
                const { now } = Date;
                Date.now = () => now() + time;
            }, hours * HOUR);
            await page.reload();
            await enterQuickly(page);
            return `comes back after ${hours} hours`;
        },
    ],
];

const choose = (dice: Dice) => {
    let rest = dice() * HABITS.reduce((sum, [weight]) => sum + weight, 0);
    return HABITS.find(([weight]) => {
        rest -= weight;
        return rest < 0;
    })![1];
};

/** Somebody who taps beside the finger, taps twice, drags, waits, and closes the game at any moment. */
export const beImpatient = (page: Page, seed: number, note: (deed: string) => void): Between => {
    const dice = makeDice(seed);
    return async (sight) => {
        if (!sight.asks && !sight.isTalking) return;
        if (dice() < CHANCE) note(await choose(dice)(page, sight, dice));
    };
};
