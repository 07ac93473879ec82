import type { Position } from 'zu_common/hexmapruntime/hexcell';
import type { HexGrid } from 'zu_common/hexmapruntime/hexgrid';
import { HexUtil } from 'zu_common/hexmapruntime/hexutil';
import type { Ext as PathService } from 'zu_common/scene/system/scene_sys';

/** Distance between neighbouring places along an axis, in units of the scene. */
const STEP = 0.5;
/** Simulated time that a step takes. */
const STEP_MS = 125;

const gridNamed = (name: string) => HexUtil.getMGrid(name);

/** Paths and walking times for the movements of the simulation. */
export class Ext implements PathService {
    getPath(from: number, target: number, _gridName: string, grid: HexGrid, maxLength: number): readonly Position[] {
        return grid.findPath(from, target, maxLength);
    }

    /** Returns the walking time in simulated milliseconds: 250 for each unit along x and for each unit along z. */
    getMoveTime(to: ArrayLike<number>, from: ArrayLike<number>): number {
        return STEP_MS * Math.ceil((Math.abs(to[0] - from[0]) + Math.abs(to[2] - from[2])) / STEP);
    }
}

/** Returns the terrain id of the place `dx` cells further along x and `dz` cells further along z. */
export function getSpecifyNeighbor(terrainId: number, dx = 0, dz = 0, gridName = HexUtil.DEFAULT_GRID_NAME): number {
    const width = dz === 0 ? 0 : (gridNamed(gridName)?.cellWidth ?? 0);
    return terrainId + 4 * (dx + dz * width);
}

/** Converts a position to the terrain id of the place exactly there, or a terrain id to its position. */
export function mutualConversion(value: ArrayLike<number>, toTerrainId: true, gridName?: string): number | null;
export function mutualConversion(value: number, toTerrainId: false, gridName?: string): Position | null;
export function mutualConversion(
    value: ArrayLike<number> | number,
    _toTerrainId: boolean,
    gridName = HexUtil.DEFAULT_GRID_NAME,
): number | Position | null {
    const grid = gridNamed(gridName);
    if (typeof value === 'number') {
        const place = grid?.getCellByTerrainID(value)?.position;
        return place ? [place[0], 0, place[2]] : null;
    }
    const id = grid?.rayCasterTerrainIDWithWorldPos(value[0], 0, value[2]) ?? -1;
    const place = grid?.getCellByTerrainID(id)?.position;
    return place && place[0] === value[0] && place[2] === value[2] ? id : null;
}

/** Returns which of two places is nearer to `from` in a straight line; `b` if both are equally near. */
export function getCloserPoint(from: number, a: number, b: number, gridName = HexUtil.DEFAULT_GRID_NAME): number {
    const grid = gridNamed(gridName);
    const [start, toA, toB] = [from, a, b].map((id) => grid?.getCellByTerrainID(id)?.position);
    if (!start || !toA || !toB) return a || b;
    const distance = ([x, , z]: Position) => Math.hypot(x - start[0], z - start[2]);
    return distance(toA) < distance(toB) ? a : b;
}
