/*
 * Plays the game once for each seed with a simulated player and prints who reached the end. The
 * seeds come from a range on the command line, and several loops take them from one shared list.
 * Each run opens its own game, follows the guides in order and closes the game again. The server
 * must be up before the first run, and the browser and server stop after the last one.
 */
import { parseArgs } from 'node:util';
import { closeBrowser, serveGame } from '../game';
import { seeFinger } from './finger';
import { beImpatient } from './impatient';
import { describe, enterQuickly, follow, guides, openNewGame } from './principal';

// Lets impatient players play new games: npx tsx tests/players/run.ts --seeds 1-10 --at-once 2

const { values } = parseArgs({
    options: {
        seeds: { type: 'string', default: '1-4' },
        'at-once': { type: 'string', default: '2' },
        /** Prints what each player sees and does. */
        tell: { type: 'boolean', default: false },
    },
});

/**
 * `3-5` gives the seeds 3, 4 and 5. A plain `7` gives only 7, because `to` falls back to `from`.
 */
const [from, to = from] = values.seeds.split('-').map(Number);
const seeds = Array.from({ length: to - from + 1 }, (_, i) => from + i);
const LOGGED_ACTIONS = 12;

/** Plays all guides. Returns whether the player with this seed reached the end. */
const play = async (seed: number) => {
    const start = Date.now();
    const game = await openNewGame();
    const actions: string[] = [];
    const note = (action: string) => {
        actions.push(action);
        if (values.tell) console.log(`${seed}: ${action}`);
    };
    const player = beImpatient(game.page, seed, note);
    const log = (text: string) => console.log(`${seed}: ${text} (${Math.round((Date.now() - start) / 1000)} s)`);
    try {
        await enterQuickly(game.page);
        for (const [name] of guides) {
            await follow(game.page, name, async (sight) => {
                if (values.tell) note(describe(sight));
                await player(sight);
            });
            actions.push(`${name} is over`);
        }
        log('reached the end');
        return true;
    } catch (error) {
        // The page itself may be what failed. An empty list then keeps the report below from
        // throwing a second error.
        const words = await seeFinger(game.page).then(
            (sight) => sight.words.map(({ text }) => text),
            () => [],
        );
        log(`STUCK: ${error instanceof Error ? error.message : error}`);
        console.log(`    before that: ${actions.slice(-LOGGED_ACTIONS).join(' | ')}`);
        console.log(`    on the screen: ${words.join(' ')}`);
        return false;
    } finally {
        for (const error of game.errors) console.log(`    ${seed}, in the console: ${error.slice(0, 600)}`);
        await game.close();
    }
};

const { stop } = await serveGame();
let reached = 0;
const next = async () => {
    // `shift` takes a seed before the loop awaits anything, so no two loops play the same one.
    // Seeds count from 1: a 0 would end the loop just as the empty list does.
    for (let seed = seeds.shift(); seed; seed = seeds.shift()) if (await play(seed)) reached++;
};
/**
 * Must be read before the loops start, because they empty `seeds`.
 */
const count = seeds.length;
await Promise.all(Array.from({ length: Number(values['at-once']) }, next));
console.log(`${reached} of ${count} reached the end`);
await closeBrowser();
await stop();
