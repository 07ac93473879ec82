import { GUIDE_OVER } from 'app_b/utils/guide_tool';
import type { Page } from 'playwright-core';
import { type Game, openGame, type View } from '../game';
import { enterSchool, tapAt } from '../open_school';
import { type Point, type Sight, seeFinger } from './finger';
import { FAST, makeQuick, pass } from './quick_page';

/** Frames of 64 ms, as on a slow phone, but on a fast clock. */
const QUICK = { rate: FAST, frame: 64 };
/** Pause after each tap. */
const PAUSE_MS = 400;
/** Pause after each look while there is nothing to tap. */
const LOOK_INTERVAL_MS = 1200;
/** Milliseconds of the page's clock after which a guide counts as stuck: while it waits for a tap, and otherwise. */
const GUIDE_TIMEOUT_MS = { stopped: 60_000, running: 900_000 };

/** Guides of the first days, in their order. */
export const guides: [name: string, isOver: (sight: Sight) => boolean][] = [
    ['first', ({ guide }) => !guide.isNewbie],
    ['exam', ({ guide }) => guide.middleEaxmStep === GUIDE_OVER],
    ['flyers', ({ guide, isTalking }) => !guide.clickParent && !isTalking],
    ['library', ({ guide, isTalking }) => guide.libraryStep === GUIDE_OVER && !isTalking],
];

export const enterQuickly = async (page: Page) => {
    const entered = enterSchool(page);
    // If a busy server answers too late, the game shows a button to try again, which players press.
    const again = page.getByText('再试一次', { exact: true }).click({ timeout: 120_000 });
    await Promise.race([entered, again.catch(() => {})]);
    await entered;
    await page.evaluate((pace) => void Object.assign(quick, pace), QUICK);
};

/** Opens a new game in a page that needs little CPU time. */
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

/** Returns a summary of the progress, for comparison. */
const progress = ({ guide, screens, isTalking, words }: Sight) =>
    JSON.stringify([guide, screens, isTalking, words.length]);

/** Screens that a player doesn't have to close. */
const PASSING = ['main', 'guide', 'gold_msg', 'tips', 'newbie_mask', 'term_tips', 'home_arrowTips', 'sub_tips'];
/** Number of looks without progress after which a player tries to close the open page, unless the finger is visible. */
const MAX_TRIES = 5;
/** Number of taps on the finger without progress after which a guide fails. */
const MAX_VAIN_TAPS = 10;

const chooseTap = (sight: Sight, tries: number, wantsFlyers: boolean): Point | undefined => {
    const { isTalking, speech, asks, screens, ways, flyers } = sight;
    if (isTalking) return speech;
    const isPageOpen = screens.some((name) => !PASSING.includes(name));
    if (tries > MAX_TRIES && isPageOpen && !asks && tries % 2) return ways[(tries >> 1) % ways.length];
    return asks ?? (wantsFlyers && !isPageOpen ? flyers : undefined);
};

/** Second of the day shortly before the library's guide begins. */
const EVENING_SECOND = 585;
/** Skips the uneventful hours before the library's guide. */
const awaitEvening = async (page: Page, { guide, sec, asks, isTalking }: Sight) => {
    const isDay = guide.libraryStep === 0 && sec > 240 && sec < EVENING_SECOND;
    if (isDay && !asks && !isTalking) await page.evaluate((second) => visit.until(second), EVENING_SECOND);
};

export type Between = (sight: Sight) => Promise<void>;

/**
 * Follows the guides until the one called `name` is over. `before` runs before each look at the screen, so that it sees
 * every line. `between` runs after a tap or a wait, unless the player is stuck.
 */
export const follow = async (page: Page, name: string, between?: Between, before?: () => Promise<void>) => {
    const isOver = guides.find(([guide]) => guide === name)![1];
    let last = '';
    let tries = 0;
    let waited = 0;
    let vainTaps = 0;
    for (;;) {
        await before?.();
        const sight = await seeFinger(page);
        if (isOver(sight)) return sight;
        const now = progress(sight);
        if (now !== last) tries = waited = vainTaps = 0;
        last = now;
        if (waited > (sight.isStopped || sight.asks ? GUIDE_TIMEOUT_MS.stopped : GUIDE_TIMEOUT_MS.running))
            throw new Error(`the ${name} guide goes no further: ${describe(sight)}`);
        tries++;
        if (name === 'library') await awaitEvening(page, sight);
        const tap = chooseTap(sight, tries, name === 'flyers');
        if (tap && tap === sight.asks && ++vainTaps > MAX_TRIES) {
            if (vainTaps > MAX_VAIN_TAPS)
                throw new Error(`in the ${name} guide, nothing happens where the finger points: ${describe(sight)}`);
            // The page's clock runs fast, but a busy machine may still be loading the next screen.
            await page.waitForTimeout(1000);
        }
        if (tap) await tapAt(page, ...tap);
        const pause = tap ? PAUSE_MS : LOOK_INTERVAL_MS;
        await pass(page, pause);
        waited += pause;
        // A player who is stuck does nothing else, since what the guide shows must be enough.
        if (tries <= MAX_TRIES) await between?.(sight);
    }
};

/** Plays all guides in a new game. */
export const playAll = async ({ page }: Game, between?: (sight: Sight) => Promise<void>) => {
    await enterQuickly(page);
    for (const [name] of guides) await follow(page, name, between);
};
