/*
 * Finds grids by name in the map that `HexMap` holds and reads terrain from a grid. No state is
 * kept here, so a lookup gives undefined while no grid is stored under that name.
 */
import type { GridDescription, HexGrid } from './hexgrid';
import { HexMap } from './hexmap';

const DEFAULT_GRID_NAME = 'moveGrid';

export const HexUtil = {
    DEFAULT_GRID_NAME,

    createGridFormatByJson(cfg: GridDescription) {
        HexMap.Format(cfg);
    },

    getMoveGrid(): HexGrid | undefined {
        return HexMap.GridMap.get(DEFAULT_GRID_NAME);
    },

    getMGrid(name = DEFAULT_GRID_NAME): HexGrid | undefined {
        return HexMap.GridMap.get(name);
    },

    /** Returns [terrain id, its byte] at a position relative to the grid. */
    getTerrainByFloatPosition(x: number, y: number, z: number, grid: HexGrid): [number, number | undefined] {
        // The id is returned even if the grid has no byte for it, so callers have to check the
        // second element.
        const id = grid.rayCasterTerrainIDWithLocalPos(x, y, z);
        return [id, grid.getTerrainInfo(id)];
    },
};
