/*
 * Picks the grid class that fits a description's two flags and keeps the new grid under its name
 * for later lookups.
 */
import { GridHex } from './grid_hex';
import { GridHexR } from './grid_hex_r';
import { GridSquare } from './grid_square';
import { GridSquareR } from './grid_square_r';
import type { GridDescription, HexGrid } from './hexgrid';

function kindOf({ isHex, isRotate }: GridDescription) {
    if (isHex) return isRotate ? GridHexR : GridHex;
    return isRotate ? GridSquareR : GridSquare;
}

/** All grids by name. */
export const HexMap = {
    GridMap: new Map<string, HexGrid>(),

    /** Creates a grid, unless its name is taken. */
    Format(cfg: GridDescription, terrain?: Uint8Array) {
        // Checked before construction, so a duplicate builds nothing; the caller learns of it only
        // through the warning.
        if (HexMap.GridMap.has(cfg.name)) {
            console.warn(`重复的 Grid 名称 ${cfg.name}`);
            return;
        }
        HexMap.GridMap.set(cfg.name, new (kindOf(cfg))(cfg, terrain));
    },
};
