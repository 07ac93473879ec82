import type { Page } from 'playwright-core';
import { closeBrowser } from '../tests/game';
import { enterSchool } from '../tests/open_school';
import { find, findMagenta, openWorkshop, stayInLesson } from '../tests/workshop';
import { measureBy } from '../tools/bench/measure';

/** Called before edit `n`. Returns a function that waits until the edit has taken effect, and returns that time. */
type Watch = (page: Page, n: number) => Promise<() => Promise<number>>;

interface Edit {
    file: string;
    /** Text that the first edit replaces. Each further edit replaces the text of the one before. */
    from: string;
    to: (n: number) => string;
    watch: Watch;
}

const reading =
    (text: (n: number) => string): Watch =>
    async (page, n) =>
    async () =>
        (await find(page, text(n))).time;

const moving =
    (text: string): Watch =>
    async (page) => {
        const { place } = await find(page, text);
        return async () => (await find(page, text, place)).time;
    };

/** Returns magenta for an odd `n`, otherwise green. The shade is random, so that it isn't in the build cache yet. */
const loud = (n: number) => {
    const [full, low] = [255 - Math.floor(Math.random() * 40), Math.floor(Math.random() * 12)];
    const parts = n % 2 ? [full, low, 255 - n] : [low, full, n];
    return `'#${Buffer.from(parts).toString('hex')}'`;
};

const colouring: Watch = async (page, n) => {
    await findMagenta(page, n % 2 === 0);
    return () => findMagenta(page, n % 2 === 1);
};

const restarting =
    (goal: (page: Page) => Promise<unknown>): Watch =>
    async (page) => {
        await enterSchool(page);
        const loaded = page.waitForEvent('load');
        return async () => {
            await loaded;
            await goal(page);
            return Date.now();
        };
    };

const start = { file: 'src/app_b/scene/school_scene.ts', from: 'const scene = createScene();' };

/** Edits of colours, which are watched by day with the clock stopped. */
const colours: Record<string, Edit> = {
    'a picture': {
        file: 'content/pictures/items.ts',
        from: "box(34, 70, 188, 122, 'url(#a)', 20)",
        to: (n) => `box(34, 70, 188, 122, ${loud(n)}, 20)`,
        watch: colouring,
    },
    people: {
        file: 'content/people/colours.ts',
        from: "black: '#42303F'",
        to: (n) => `black: ${loud(n)}`,
        watch: colouring,
    },
    'a piece of furniture': {
        file: 'content/models/furniture/classroom.ts',
        from: '0.74, 0.04, top)',
        to: (n) => `0.74, 0.04, ${loud(n)})`,
        watch: colouring,
    },
    'the largest model': {
        file: 'content/models/campus/flag.ts',
        from: '0.84, P.cobalt',
        to: (n) => `0.84, ${loud(n)}`,
        watch: colouring,
    },
    'a colour of many models': {
        file: 'content/models/kit/palette.ts',
        from: "wood: '#D98B45'",
        to: (n) => `wood: ${loud(n)}`,
        watch: colouring,
    },
};

const others: Record<string, Edit> = {
    'a template': {
        file: 'src/app_c/main/client/main.tpl',
        from: "text: '员工'",
        to: (n) => `text: '员工${n}'`,
        watch: reading((n) => `^员工${n}$`),
    },
    'a style': {
        file: 'src/app_c/main/client/main.wcss',
        from: 'left: 632px;',
        to: (n) => `left: ${600 - 20 * n}px;`,
        watch: moving('^40/40$'),
    },
    "a widget's script": {
        file: 'src/app_c/student_info/student_info.ts',
        from: 'const SEATS = 8;',
        to: (n) => `const SEATS = ${20 + n};`,
        watch: reading((n) => `/${5 * (20 + n)}$`),
    },
    'a system': {
        file: 'src/app_b/scene/system/school_ui_sys.ts',
        from: 'const text = getGameTime(sec);',
        to: (n) => `const text = getGameTime(sec) + '-${n}';`,
        watch: reading((n) => `^\\d\\d:\\d\\d-${n}$`),
    },
    'a table': {
        file: 'content/tables/tasks.ts',
        from: '摆满办公室',
        to: (n) => `${n}满办公室`,
        watch: reading((n) => `^${n}满办公室$`),
    },
    'the start, until the page has reloaded': {
        ...start,
        to: (n) => `${start.from} Math.max(${n});`,
        watch: restarting(async () => {}),
    },
    'the start, until the school is open again': {
        ...start,
        to: (n) => `${start.from} Math.min(${n});`,
        watch: restarting(enterSchool),
    },
};

const TIMES = 6;
/** Time for the builder to warm up. */
const WARM_UP_MS = 15_000;
const PAUSE_MS = 3000;

const median = (values: number[]) => values.sort((a, b) => a - b)[values.length >> 1];

measureBy('from saving a file to seeing the change in the open school, in ms', async () => {
    const { page, edit, close } = await openWorkshop();
    const figures: Record<string, string> = {};
    const measure = async (edits: Record<string, Edit>) => {
        for (const [name, { file, from, to, watch }] of Object.entries(edits)) {
            const times: number[] = [];
            let last = from;
            for (let n = 1; n <= TIMES; n++) {
                const seen = await watch(page, n);
                const next = to(n);
                const saved = edit(file, last, next);
                times.push((await seen()) - saved);
                last = next;
                await page.waitForTimeout(PAUSE_MS);
            }
            figures[`(${name})`] = `${median(times)}, at most ${Math.max(...times)}`;
        }
    };
    await stayInLesson(page);
    await page.waitForTimeout(WARM_UP_MS);
    await measure(colours);
    await page.reload();
    await enterSchool(page);
    await measure(others);
    await close();
    await closeBrowser();
    return figures;
});
