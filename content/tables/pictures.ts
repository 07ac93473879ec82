import { tables } from './all';

const tints = ['_orange', '_blue', '_grey'];
const onScreens = ['_white', '_blue'];

/** Columns that name pictures; screens put the endings to some of them. */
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

/** Every picture that a screen shows because a row says so. */
export function tablePictures(): string[] {
    const cells = columns.flatMap(([column, endings]) =>
        tables.flatMap(({ rows }) =>
            rows.flatMap((row) => (row[column] ? endings.map((ending) => `${row[column]}${ending}`) : [])),
        ),
    );
    return [...new Set(cells)].sort();
}
