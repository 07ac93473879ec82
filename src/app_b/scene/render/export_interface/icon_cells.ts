import { atlasIcons } from 'content/icons';

/** The icon atlas is a square of pictures, counted row by row from its top left corner. */
export const BiaoQingInfo = { HCount: 8, VCount: 8 } as const;

/** The pictures by name. */
export const EnumEffectState: Readonly<Record<string, number>> = Object.fromEntries(
    atlasIcons.map((name, cell) => [name, cell]),
);

export const EMPTY_CELL = 63;

/** Where a cell begins in the atlas, counted from the bottom as textures are. */
export function cellOffset(cell: number): [u: number, v: number] {
    const { HCount, VCount } = BiaoQingInfo;
    return [(cell % HCount) / HCount, (VCount - Math.floor(cell / HCount) - 1) / VCount];
}
