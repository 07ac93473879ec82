import { closeBrowser } from '../tests/game';
import { find, openWorkshop } from '../tests/workshop';
import { measureBy } from '../tools/bench/measure';

interface Edit {
    file: string;
    /** What stands in the file, and what takes its place with each edit. */
    from: string;
    to: (n: number) => string;
    /** The text by which one sees the edit. Where it stays the same, it moves. */
    text: (n: number) => string;
}

const edits: Record<string, Edit> = {
    'a template': {
        file: 'src/app_c/main/client/main.tpl',
        from: 'text="设施"',
        to: (n) => `text="设施${n}"`,
        text: (n) => `^设施${n}$`,
    },
    'a style': {
        file: 'src/app_c/main/client/main.wcss',
        from: 'left: 632px;',
        to: (n) => `left: ${600 - 20 * n}px;`,
        text: () => '^\\d+/\\d{2}$',
    },
    "a widget's script": {
        file: 'src/app_c/student_info/student_info.ts',
        from: 'const SEATS = 8;',
        to: (n) => `const SEATS = ${20 + n};`,
        text: (n) => `/${5 * (20 + n)}$`,
    },
    'a system': {
        file: 'src/app_b/scene/system/school_ui_sys.ts',
        from: 'const text = getGameTime(sec);',
        to: (n) => `const text = getGameTime(sec) + '-${n}';`,
        text: (n) => `^\\d\\d:\\d\\d-${n}$`,
    },
    'a table': {
        file: 'content/tables/tasks.ts',
        from: '五星打饭台',
        to: (n) => `${n}星打饭台`,
        text: (n) => `^${n}星打饭台$`,
    },
};

const TIMES = 7;
/** The builder reads all sources once while nobody edits. */
const LEARNING = 15_000;
const PAUSE = 1000;

const middle = (values: number[]) => values.sort((a, b) => a - b)[values.length >> 1];

measureBy('from saving a file to seeing the change in the open school, in ms', async () => {
    const { page, edit, close } = await openWorkshop();
    await page.waitForTimeout(LEARNING);
    const figures: Record<string, string> = {};
    for (const [name, { file, from, to, text }] of Object.entries(edits)) {
        const times: number[] = [];
        let last = from;
        for (let n = 1; n <= TIMES; n++) {
            const before = text(n) === text(0) ? (await find(page, text(n))).place : undefined;
            const start = edit(file, last, to(n));
            times.push((await find(page, text(n), before)).time - start);
            last = to(n);
            await page.waitForTimeout(PAUSE);
        }
        figures[`(${name})`] = `${middle(times)}, at most ${Math.max(...times)}`;
    }
    await close();
    await closeBrowser();
    return figures;
});
