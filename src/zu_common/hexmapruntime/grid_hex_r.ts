import type { HexCell } from './hexcell';
import { HexGrid } from './hexgrid';

/** Hexagonal cells with a corner towards +x. */
export class GridHexR extends HexGrid {
    override searchBaseCellsByDistance(cell: HexCell, distance: number): HexCell[][] {
        if (distance < 1) return [];
        const [x, y, z] = cell.shareOwnInfo;
        const rings = [[cell]];
        for (let d = 1; d <= distance; d++) {
            const ring = new Set<HexCell>();
            // Each entry of the list below follows one side of the ring. The step k = d is needed for the only corner
            // at which no side begins.
            for (let k = 0; k <= d; k++) {
                for (const [ix, iy, iz] of [
                    [x + d, y - k, z - (d - k)],
                    [x - d, y + (d - k), z + k],
                    [x - k, y + d, z - (d - k)],
                    [x + (d - k), y - d, z + k],
                    [x - (d - k), y - k, z + d],
                    [x + k, y + (d - k), z - d],
                ]) {
                    const found = this.searchBaseCellWithShareInfo(ix, iy, iz);
                    if (found) ring.add(found);
                }
            }
            rings.push([...ring]);
        }
        return rings;
    }
}
