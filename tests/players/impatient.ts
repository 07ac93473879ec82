import type { Page } from 'playwright-core';
import { tapAt } from '../open_school';
import type { Point, Sight } from './finger';
import { type Between, enterQuickly } from './principal';
import { pass } from './quick_page';

/** Returns a seeded generator of random numbers in [0, 1). */
const makeDice = (seed: number) => {
    let state = seed;
    return () => {
        state = (state + 0x6d2b79f5) | 0;
        let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
        mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
        return ((mixed ^ (mixed >>> 14)) >>> 0) / 4294967296;
    };
};

type Dice = () => number;
/** Something that a player does. Returns a description. */
type Habit = (page: Page, sight: Sight, dice: Dice) => Promise<string>;

/** Probability of a habit after a look at the screen: if the guide asks for a tap, and otherwise. */
const CHANCE = { led: 0.3, waiting: 0.05 };
const HOUR = 3600_000;

const somewhere = (dice: Dice): Point => [Math.floor(dice() * 390), Math.floor(dice() * 844)];

const tapSomewhere: Habit = async (page, _, dice) => {
    const at = somewhere(dice);
    await tapAt(page, ...at);
    return `taps at ${at}`;
};

const tapWord: Habit = async (page, { words }, dice) => {
    const word = words[Math.floor(dice() * words.length)];
    if (word) await tapAt(page, ...word.at);
    return `taps "${word?.text}"`;
};

const tapTwice: Habit = async (page, { asks, isTalking, speech }) => {
    const at = (!isTalking && asks) || speech;
    await tapAt(page, ...at);
    await tapAt(page, ...at);
    return 'taps twice';
};

const drag: Habit = async (page, _, dice) => {
    const [from, to] = [somewhere(dice), somewhere(dice)];
    await page.mouse.move(...from);
    await page.mouse.down();
    await page.mouse.move(...to, { steps: 4 });
    await page.mouse.up();
    return `drags from ${from} to ${to}`;
};

const wait =
    (maxSeconds: number): Habit =>
    async (page, _, dice) => {
        const seconds = Math.ceil(dice() * maxSeconds);
        await pass(page, seconds * 1000);
        return `waits ${seconds} s`;
    };

const restart: Habit = async (page) => {
    await page.reload();
    await enterQuickly(page);
    return 'closes the game and opens it again';
};

const leave: Habit = async (page, sight, dice) => {
    const hours = Math.ceil(dice() * 30);
    await page.addInitScript((time) => {
        const { now } = Date;
        Date.now = () => now() + time;
    }, hours * HOUR);
    // The server corrects the new page's clock, so the time of the last record is also moved into the past.
    await page.evaluate((time) => {
        const { RevenueTimeStampCmdC } = _$zu.require('app_b/ecs/component/school_fun_c');
        _$zu.require('app_a/util/client_date').ClientDate.diff += time;
        visit.world.single<{ storage(): void }>(RevenueTimeStampCmdC).storage();
    }, hours * HOUR);
    await restart(page, sight, dice);
    return `comes back after ${hours} hours`;
};

/** Habits of impatient players, and how often each comes relative to the others. */
const HABITS: [habit: Habit, weight: number][] = [
    [tapSomewhere, 6],
    [tapWord, 6],
    [tapTwice, 4],
    [drag, 3],
    [wait(20), 2],
    [wait(800), 1],
    [restart, 1.5],
    [leave, 0.5],
];

const choose = (dice: Dice) => {
    let rest = dice() * HABITS.reduce((sum, [, weight]) => sum + weight, 0);
    return HABITS.find(([, weight]) => {
        rest -= weight;
        return rest < 0;
    })![0];
};

/** Returns a function that plays impatiently: it taps anywhere, taps twice, drags, waits or restarts the game. */
export const beImpatient = (page: Page, seed: number, note: (action: string) => void): Between => {
    const dice = makeDice(seed);
    return async (sight) => {
        const chance = sight.asks || sight.isTalking ? CHANCE.led : CHANCE.waiting;
        if (dice() < chance) note(await choose(dice)(page, sight, dice));
    };
};
