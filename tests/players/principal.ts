import { GUIDE_OVER } from 'app_b/utils/guide_tool';
import type { Page } from 'playwright-core';
import { type Game, openGame, type View } from '../game';
import { enterSchool, tapAt } from '../open_school';
import { type Point, type Sight, seeFinger } from './finger';
import { FAST, makeQuick, pass } from './quick_page';

/** A slow phone's pictures, as fast as the machine can make them. */
const QUICK = { rate: FAST, frame: 64 };
/** Between two taps, and while there is nothing to tap. */
const PAUSE = 400;
const WAIT = 1200;
/** So many milliseconds of the page's clock is a guide left alone with a player who follows it. */
const GUIDE_TIMEOUT_MS = { stopped: 60_000, running: 900_000 };

/** The guides of the first days, in the order in which they come, and how the record shows that each is over. */
export const guides: [name: string, isOver: (sight: Sight) => boolean][] = [
    ['first', ({ guide }) => !guide.isNewbie],
    ['exam', ({ guide }) => guide.middleEaxmStep === GUIDE_OVER],
    ['flyers', ({ guide, isTalking }) => !guide.clickParent && !isTalking],
    ['library', ({ guide, isTalking }) => guide.libraryStep === GUIDE_OVER && !isTalking],
];

export const enterQuickly = async (page: Page) => {
    const entered = enterSchool(page);
    // A busy server may answer too late. Then the game offers another try, and players take it.
    const again = page.getByText('再试一次', { exact: true }).click({ timeout: 120_000 });
    await Promise.race([entered, again.catch(() => {})]);
    await entered;
    await page.evaluate((pace) => void Object.assign(quick, pace), QUICK);
};

/** A new principal's game, in a page that needs little of the machine. */
export const openNewGame = (view: View = {}): Promise<Game> =>
    openGame({
        ...view,
        async before(page) {
            await makeQuick(page);
            await view.before?.(page);
        },
    });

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

/** What a player sees change. */
const progress = ({ guide, screens, isTalking, words }: Sight) =>
    JSON.stringify([guide, screens, isTalking, words.length]);

/** What stays on the screen, or goes by itself. */
const PASSING = ['main', 'guide', 'gold_msg', 'tips', 'newbie_mask', 'term_tips', 'home_arrowTips', 'sub_tips'];
/** So often a player taps at the finger before looking for a way out of the page that is open. */
const TRIES = 5;

const chooseTap = (sight: Sight, tries: number, wantsFlyers: boolean): Point | undefined => {
    const { isTalking, speech, asks, screens, ways, flyers } = sight;
    if (isTalking) return speech;
    const isPageOpen = screens.some((name) => !PASSING.includes(name));
    if (tries > TRIES && (isPageOpen || asks) && tries % 2) return ways[(tries >> 1) % ways.length];
    return asks ?? (wantsFlyers && !isPageOpen ? flyers : undefined);
};

/** The library's guide begins on an evening: until then nothing is asked for. */
const EVENING = 585;
const awaitEvening = async (page: Page, { guide, sec, asks, isTalking }: Sight) => {
    const isDay = guide.libraryStep === 0 && sec > 240 && sec < EVENING;
    if (isDay && !asks && !isTalking) await page.evaluate((second) => visit.until(second), EVENING);
};

export type Between = (sight: Sight) => Promise<void>;

/**
 * Does what the guides ask for until one of them is over, and between two taps what this player does besides. `before`
 * is called before each look at the screen, so that it sees every line.
 */
export const follow = async (page: Page, name: string, between?: Between, before?: () => Promise<void>) => {
    const isOver = guides.find(([guide]) => guide === name)![1];
    let last = '';
    let tries = 0;
    let waited = 0;
    for (;;) {
        await before?.();
        const sight = await seeFinger(page);
        if (isOver(sight)) return sight;
        const now = progress(sight);
        if (now !== last) tries = waited = 0;
        last = now;
        if (waited > (sight.isStopped || sight.asks ? GUIDE_TIMEOUT_MS.stopped : GUIDE_TIMEOUT_MS.running))
            throw new Error(`the ${name} guide goes no further: ${describe(sight)}`);
        tries++;
        if (name === 'library') await awaitEvening(page, sight);
        const tap = chooseTap(sight, tries, name === 'flyers');
        if (tap) await tapAt(page, ...tap);
        const pause = tap ? PAUSE : WAIT;
        await pass(page, pause);
        waited += pause;
        // Whoever finds no way on tries nothing else: only what the guide shows may help.
        if (tries <= TRIES) await between?.(sight);
    }
};

/** Plays all guides in a new game. */
export const playAll = async ({ page }: Game, between?: (sight: Sight) => Promise<void>) => {
    await enterQuickly(page);
    for (const [name] of guides) await follow(page, name, between);
};
