import { palette } from 'content/pictures/palette';
import { drawing, type Picture } from 'content/pictures/picture';
import { box, letters } from 'content/pictures/svg';

const WIDTH_OF_LETTER = 0.62;

/** Draws a placeholder with the name of the missing picture. */
export function standIn(name: string, [width, height]: [number, number]): Picture {
    const words = name.split('_').filter(Boolean);
    const longest = Math.max(...words.map((word) => word.length));
    const fits = Math.min((width - 24) / (longest * WIDTH_OF_LETTER), (height - 20) / words.length / 1.15);
    const size = Math.max(8, Math.min(34, fits));
    const top = height / 2 - ((words.length - 1) / 2) * size * 1.15 + size * 0.35;
    const dashes = { stroke: palette.groove, 'stroke-width': 4, 'stroke-dasharray': '12 9' };
    return drawing(
        width,
        height,
        box(4, 4, width - 8, height - 8, palette.paper, Math.min(24, height / 4), dashes),
        ...words.map((word, i) => letters(word, width / 2, top + i * size * 1.15, size, palette.text)),
    );
}
