/*
 * Builds a title from four copies of the same text, stacked from a shadow up to the plain golden
 * face, with every measure scaled from `size`.
 */
import { palette } from './palette';
import { drawing, type Picture } from './picture';
import { letters } from './svg';

/** Large golden letters with a cream rim. */
export function lettering(text: string, size: number): Picture {
    const width = text.length * size * 1.02 + size * 0.6;
    const edge = (share: number) => size * share;
    // Later entries cover earlier ones, so the widest strokes must come first.
    const layers: [dy: number, fill: string, edge: number][] = [
        [edge(0.08), palette.shade, edge(0.3)],
        [0, palette.rim, edge(0.29)],
        [edge(0.033), palette.amount, edge(0.1)],
        [0, '#FFC640', 0],
    ];
    const drawn = layers.map(([dy, fill, stroke]) =>
        letters(text, width / 2, size * 1.05 + dy, size, fill, [fill, stroke]),
    );
    return drawing(Math.ceil(width), Math.ceil(size * 1.52), ...drawn);
}
