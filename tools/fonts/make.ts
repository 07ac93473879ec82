import { readFileSync } from 'node:fs';
import subsetFont from 'subset-font';
import type { Job } from '../build/maker';
import { filesBelow } from '../build/sources';

const LATIN = Array.from({ length: 95 }, (_, i) => String.fromCharCode(32 + i)).join('');
const SIGNS = '\u00a0·×÷…—‘’“”、。《》「」！（），：；？￥％＋－';

/** Every Chinese character that a text of the game holds. */
function readLetters(): string {
    const files = ['src', 'content'].flatMap(filesBelow).filter((file) => /\.(ts|tpl|cfg)$/.test(file));
    const letters = new Set<string>();
    for (const file of files) {
        for (const [letter] of readFileSync(file, 'utf8').matchAll(/[\u3400-\u9fff]/g)) letters.add(letter);
    }
    return [...letters].sort().join('');
}

/** The families that the game registers, and what each is drawn with. */
const fonts = [
    { file: 'FZZZHONGJW--GB1-0.TTF', source: 'title', isChinese: true },
    { file: 'SOURCEHANSANSK-MEDIUM.TTF', source: 'body', isChinese: true },
    { file: 'regular-regular.ttf', source: 'body', isChinese: false },
];

/** Cuts each font to the letters that the game shows. */
export async function cutFonts(
    job: Job,
    targetFormat: 'woff' | 'truetype',
    take: (file: string, font: Buffer) => unknown,
) {
    const chinese = readLetters();
    for (const { file, source, isChinese } of fonts) {
        const letters = LATIN + SIGNS + (isChinese ? chinese : '');
        const font = readFileSync(`content/fonts/${source}.woff2`);
        const cut = await job.cached(`${targetFormat} ${source} ${letters}`, () =>
            subsetFont(font, letters, { targetFormat }),
        );
        await take(`res_3d/font/${file}`, cut);
    }
}

// Browsers read what is inside, whatever the file's ending. WOFF 2 would be smaller, but takes seconds to pack.
export const make = (job: Job) => cutFonts(job, 'woff', (path, font) => job.write(path, font));
