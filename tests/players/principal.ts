import type { Page } from 'playwright-core';
import { type Game, openGame, type View } from '../game';
import { enterSchool } from '../open_school';
import { type Sight, seeFinger } from './finger';
import { makeQuick, pass } from './quick_page';

/** How fast the page's clock may go. A machine that is busy lets it go slower. */
const HURRY = 20;
/** Between two taps. */
const PAUSE = 400;
/** So many milliseconds of the page's clock is a guide left alone with a player who follows it. */
const PATIENCE = { stopped: 60_000, running: 900_000 };

/** The guides of the first days, in the order in which they come, and how the record shows that each is over. */
export const guides: [name: string, isOver: (sight: Sight) => boolean][] = [
    ['first', ({ guide }) => !guide.isNewbie],
    ['exam', ({ guide }) => guide.middleEaxmStep === 99],
    ['flyers', ({ guide, isTalking }) => !guide.clickParent && !isTalking],
    ['library', ({ guide, isTalking }) => guide.libraryStep === 99 && !isTalking],
];

export const enterQuickly = async (page: Page) => {
    await enterSchool(page);
    await page.evaluate((rate) => hurry(rate), HURRY);
};

/** A new principal's game, in a page that needs little of the machine. */
export const openNewSchool = async (view: View = {}): Promise<Game> => {
    const game = await openGame({
        ...view,
        async before(page) {
            await makeQuick(page);
            await view.before?.(page);
        },
    });
    await enterQuickly(game.page);
    return game;
};

export const describe = ({ guide, day, sec, money, isStopped, isTalking, asks, screens }: Sight) =>
    JSON.stringify({
        ...guide,
        time: `${day}/${sec}`,
        money,
        isStopped,
        isTalking,
        asks: asks?.map(Math.round),
        screens,
    });

/** What has to change, or else the guide has left the player alone. */
const progress = ({ guide, screens, isTalking, words }: Sight) =>
    JSON.stringify([guide, screens, isTalking, words.length]);

type Between = (sight: Sight) => Promise<void>;

/** Does what the guides ask for until one of them is over, and between two taps what this player does besides. */
export const follow = async (page: Page, name: string, between?: Between) => {
    const isOver = guides.find(([guide]) => guide === name)![1];
    let last = '';
    let waited = 0;
    for (;;) {
        const sight = await seeFinger(page);
        if (isOver(sight)) return sight;
        const now = progress(sight);
        waited = now === last ? waited + PAUSE : 0;
        last = now;
        if (waited > (sight.isStopped ? PATIENCE.stopped : PATIENCE.running))
            throw new Error(`the ${name} guide goes no further: ${describe(sight)}`);
        const isFree = sight.screens.length <= 2 && !sight.isTalking && !sight.asks;
        if (sight.isTalking) await page.mouse.click(195, 700);
        else if (sight.asks) await page.mouse.click(...sight.asks);
        else if (name === 'flyers' && isFree && sight.flyers) await page.mouse.click(...sight.flyers);
        await pass(page, PAUSE);
        await between?.(sight);
    }
};
