import { tables } from './all';

const tints = ['_orange', '_blue', '_grey'];
const onScreens = ['_white', '_blue'];

/** Columns with names of images, and the endings that screens append to them. */
const columns: [column: string, endings: string[]][] = [
    ['image', ['']],
    ['equip', ['']],
    ['photo', ['']],
    ['icon', ['']],
    ['imgurl', ['']],
    ['attIconName', ['']],
    ['psdName', ['']],
    ['photoFacilities', tints],
    ['imgname', onScreens],
];

/** Returns the names of the images that screens show for table rows. */
export function tablePictures(): string[] {
    const cells = columns.flatMap(([column, endings]) =>
        tables.flatMap(({ rows }) =>
            rows.flatMap((row) => (row[column] ? endings.map((ending) => `${row[column]}${ending}`) : [])),
        ),
    );
    return [...new Set(cells)].sort();
}
