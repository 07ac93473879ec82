import { atlasIcons } from 'content/icons';

/** Columns and rows of the icon atlas. Its cells are counted row by row from the top left corner. */
export const BiaoQingInfo = { HCount: 8, VCount: 8 } as const;

/** Cell of the atlas by name of the icon. */
export const EnumEffectState: Readonly<Record<string, number>> = Object.fromEntries(
    atlasIcons.map((name, cell) => [name, cell]),
);

export const EMPTY_CELL = 63;

/** Returns the texture coordinates of a cell's lower left corner. */
export function cellOffset(cell: number): [u: number, v: number] {
    const { HCount, VCount } = BiaoQingInfo;
    return [(cell % HCount) / HCount, (VCount - Math.floor(cell / HCount) - 1) / VCount];
}
