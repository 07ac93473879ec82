import { readFileSync } from 'node:fs';
import subsetFont from 'subset-font';
import type { Job } from '../build/maker';
import { filesBelow } from '../build/sources';

const LATIN = Array.from({ length: 95 }, (_, i) => String.fromCharCode(32 + i)).join('');
const PUNCTUATION = '\u00a0·×÷…—‘’“”、。《》「」！（），：；？￥％＋－';

/** Sources of the texts that a new player reads first. Their characters are in the fonts that load first. */
const INITIAL_SOURCES = [
    'content/talk',
    'content/tables/tasks.ts',
    'src/app_a',
    ...['left_btn', 'main', 'newbie', 'strategy', 'task'].map((screens) => `src/app_c/${screens}`),
];

/** Returns the Chinese characters in these files and folders, sorted. */
function readCharacters(sources: string[]): string[] {
    const files = sources.flatMap(filesBelow).filter((file) => /\.(ts|tpl|cfg)$/.test(file));
    const characters = new Set<string>();
    for (const file of files) {
        for (const [character] of readFileSync(file, 'utf8').matchAll(/[\u3400-\u9fff]/g)) characters.add(character);
    }
    return [...characters].sort();
}

/** Returns the characters of the Chinese fonts by the suffix of the file name. */
export function splitCharacters() {
    const first = readCharacters(INITIAL_SOURCES);
    const others = readCharacters(['src', 'content']).filter((character) => !first.includes(character));
    return { '': LATIN + PUNCTUATION + first.join(''), '-more': others.join('') };
}

/** Font families that the game registers, with the font file from which each is made. */
const fonts = [
    { file: 'FZZZHONGJW--GB1-0', ending: 'TTF', source: 'title', isChinese: true },
    { file: 'SOURCEHANSANSK-MEDIUM', ending: 'TTF', source: 'body', isChinese: true },
    { file: 'regular-regular', ending: 'ttf', source: 'body', isChinese: false },
];

/** Reduces each font to the characters that the game shows. */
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
        // Compressing WOFF2 takes seconds, so a sketch uses WOFF.
        const sketch = as(targetFormat === 'woff2' ? 'woff' : targetFormat);
        await take(path, await job.cached(`${targetFormat} ${source} ${characters}`, as(targetFormat), sketch));
    };
    for (const { file, ending, source, isChinese } of fonts) {
        for (const [part, characters] of isChinese ? chinese : [['', LATIN + PUNCTUATION]]) {
            await cut(`res_3d/font/${file}${part}.${ending}`, source, characters);
        }
    }
}

// Browsers recognize a font by its content, whatever the file's extension.
export const make = (job: Job) => cutFonts(job, 'woff2', (path, font) => job.write(path, font));
