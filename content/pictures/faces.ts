import { type BlockColor, blocks, palette } from './palette';
import { drawing, type Picture } from './picture';
import { box, gradient, path } from './svg';

const rim = palette.rim;
const shade = { 'fill-opacity': 0.38 };
const under = (drop: number, size: number, radius: number) => box(0, drop, size, size, palette.ink, radius, shade);
const gloss = (x: number, y: number, width: number, height: number) =>
    box(x, y, width, height, '#fff', height / 2, { 'fill-opacity': 0.34 });

const sliced = (slices: Picture['slices'], picture: Picture): Picture => ({ ...picture, slices });

/** A button shaped like a toy block. The middle of its face is 8 px above that of the image. */
const button = ([top, end, lip]: readonly string[]) =>
    sliced(
        [40, 40, 48, 40],
        drawing(
            120,
            126,
            gradient('g', top, end),
            under(6, 120, 38),
            box(0, 0, 120, 120, rim, 38),
            box(5, 5, 110, 110, lip, 33),
            box(5, 5, 110, 100, 'url(#g)', 33),
            gloss(20, 12, 80, 18),
        ),
    );

/** A ribbon behind a title, with a tail on each side. */
const ribbon = ([top, end, lip]: readonly string[]) => {
    const tail = (d: string) =>
        path(d, lip, { stroke: rim, 'stroke-width': 12, 'stroke-linejoin': 'round', 'paint-order': 'stroke' });
    return sliced(
        [0, 100, 0, 100],
        drawing(
            300,
            146,
            gradient('g', top, end),
            tail('M12 32H80V118H12L34 75Z'),
            tail('M288 32H220V118H288L266 75Z'),
            box(40, 4, 220, 104, rim, 32),
            box(46, 10, 208, 92, 'url(#g)', 26),
            gloss(66, 18, 168, 14),
        ),
    );
};

const tag = ([top, end]: readonly string[]) =>
    sliced(
        [27, 27, 33, 27],
        drawing(
            100,
            106,
            gradient('g', top, end),
            under(6, 100, 26),
            box(0, 0, 100, 100, rim, 26),
            box(5, 5, 90, 90, 'url(#g)', 21),
        ),
    );

/** A panel with a rim and a drop shadow. */
const sheet = (slices: Picture['slices'], size: number, radius: number, edge: number, drop: number, colors: string[]) =>
    sliced(
        slices,
        drawing(
            size,
            size + drop,
            gradient('g', ...colors),
            under(drop, size, radius),
            box(0, 0, size, size, rim, radius),
            box(edge, edge, size - 2 * edge, size - 2 * edge, 'url(#g)', radius - edge),
        ),
    );

const paper = [palette.paper, palette['paper-end']];
const board = [palette.plate, palette['plate-end']];

/** A tab without a lower edge, since it stands behind the panel. */
const tab = (colors: readonly string[], isChosen: boolean) =>
    sliced(
        [40, 40, 4, 40],
        drawing(
            120,
            106,
            gradient('g', colors[0], colors[1]),
            box(0, 0, 120, 140, rim, 34),
            box(5, 5, 110, 135, 'url(#g)', 29),
            isChosen ? gloss(20, 12, 80, 14) : '',
        ),
    );

/** A progress bar or its filling. */
const bar = (height: number, colors: string[], shines: boolean) => {
    const radius = height / 2;
    return sliced(
        [radius - 1, radius, radius - 1, radius],
        drawing(
            height * 2,
            height,
            gradient('g', ...colors),
            box(0, 0, height * 2, height, 'url(#g)', radius),
            shines ? box(radius, height * 0.16, height, height * 0.24, '#fff', 3, { 'fill-opacity': 0.45 }) : '',
        ),
    );
};

const inEachColor = (name: string, draw: (colors: readonly string[]) => Picture) =>
    Object.fromEntries(Object.keys(blocks).map((color) => [`${name}_${color}`, draw(blocks[color as BlockColor])]));

/** Nine-slice images, which stretch to the size of their box. */
export const faces: Record<string, Picture> = {
    ...inEachColor('button', button),
    ...inEachColor('ribbon', ribbon),
    ...inEachColor('tag', tag),
    panel: sheet([52, 52, 60, 52], 140, 44, 6, 8, paper),
    cell: sheet([40, 40, 46, 40], 140, 36, 5, 6, paper),
    cell_off: sheet([40, 40, 46, 40], 140, 36, 5, 6, ['#E2DBCF', '#CFC7B9']),
    cell_on: sliced(
        [40, 40, 46, 40],
        drawing(
            140,
            146,
            gradient('g', '#FFD24A', '#FFAB1F'),
            under(6, 140, 40),
            box(0, 0, 140, 140, rim, 40),
            box(5, 5, 130, 130, 'url(#g)', 35),
            box(15, 15, 110, 110, '#FFF9EA', 26),
        ),
    ),
    plate: sheet([38, 38, 44, 38], 100, 38, 5, 6, board),
    plate_small: sheet([23, 23, 28, 23], 70, 23, 4, 5, board),
    bar: bar(32, ['#0F2E2A', '#0F2E2A'], false),
    bar_paper: bar(32, ['#ECD9B4', '#ECD9B4'], false),
    bar_green: bar(24, ['#A5E86F', '#4FBB45'], true),
    bar_yellow: bar(24, ['#FFE06A', '#FFBD2B'], true),
    bar_red: bar(24, ['#FF9D84', '#F26649'], true),
    tab_on: tab(blocks.blue, true),
    tab_off: tab(['#F0DCB6', '#E2C896'], false),
};
