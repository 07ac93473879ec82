import { readFileSync } from 'node:fs';
import subsetFont from 'subset-font';
import type { Job } from '../build/maker';
import { filesBelow } from '../build/sources';

const LATIN = Array.from({ length: 95 }, (_, i) => String.fromCharCode(32 + i)).join('');
const SIGNS = '\u00a0·×÷…—‘’“”、。《》「」！（），：；？￥％＋－';

/** Where the words stand that a new player reads first. The letters of all others follow while she does. */
const FIRST = [
    'content/talk',
    'content/tables/tasks.ts',
    'src/app_a',
    ...['left_btn', 'main', 'newbie', 'strategy', 'task'].map((screens) => `src/app_c/${screens}`),
];

/** Every Chinese character that a text of the game holds. */
function readCharacters(sources: string[]): string[] {
    const files = sources.flatMap(filesBelow).filter((file) => /\.(ts|tpl|cfg)$/.test(file));
    const characters = new Set<string>();
    for (const file of files) {
        for (const [character] of readFileSync(file, 'utf8').matchAll(/[\u3400-\u9fff]/g)) characters.add(character);
    }
    return [...characters].sort();
}

/** The letters of Chinese fonts by the ending of their file's name. */
export function splitCharacters() {
    const first = readCharacters(FIRST);
    const others = readCharacters(['src', 'content']).filter((character) => !first.includes(character));
    return { '': LATIN + SIGNS + first.join(''), '-more': others.join('') };
}

/** The families that the game registers, and what each is drawn with. */
const fonts = [
    { file: 'FZZZHONGJW--GB1-0', ending: 'TTF', source: 'title', isChinese: true },
    { file: 'SOURCEHANSANSK-MEDIUM', ending: 'TTF', source: 'body', isChinese: true },
    { file: 'regular-regular', ending: 'ttf', source: 'body', isChinese: false },
];

/** Cuts each font to the letters that the game shows. */
export async function cutFonts(
    job: Job,
    targetFormat: 'woff2' | 'truetype',
    take: (file: string, font: Buffer) => unknown,
) {
    const chinese = Object.entries(splitCharacters());
    const cut = async (path: string, source: string, characters: string) => {
        const font = readFileSync(`content/fonts/${source}.woff2`);
        const as = (format: 'woff' | typeof targetFormat) => () =>
            subsetFont(font, characters, { targetFormat: format });
        // The smallest form takes seconds to pack.
        const sketch = as(targetFormat === 'woff2' ? 'woff' : targetFormat);
        await take(path, await job.cached(`${targetFormat} ${source} ${characters}`, as(targetFormat), sketch));
    };
    for (const { file, ending, source, isChinese } of fonts) {
        for (const [part, characters] of isChinese ? chinese : [['', LATIN + SIGNS]]) {
            await cut(`res_3d/font/${file}${part}.${ending}`, source, characters);
        }
    }
}

// Browsers read what is inside, whatever the file's ending.
export const make = (job: Job) => cutFonts(job, 'woff2', (path, font) => job.write(path, font));
