/*
 * Replaces those steps of the parent class that rely on cell sides parallel to x and z, and leaves
 * the numbering of the terrain ids as it is.
 */
import { GridSquareR } from './grid_square_r';
import { HexCoordinates } from './hex_coordinates';
import { HexMapTools, type Rectangle } from './hexmap_tools';

/** Square cells turned by 45 degrees. */
export class GridSquare extends GridSquareR {
    /**
     * Rounding x and z separately, as the parent does, can't find a turned cell.
     */
    override rayCasterTerrainIDWithLocalPos(x: number, y: number, z: number): number {
        HexCoordinates.FormatBaseCellFromPixelPosition(x, y, z, this.cellSize, false, false);
        const [ix, iy, iz] = HexCoordinates.TempBaseCell;
        if (!this.enableEdge) return this.baseIndex(ix, iz);
        return this.getTerrrainIDByCellAndType(ix, iy, iz, this.hitWithin(ix, iz, x, y, z));
    }

    override computeContainTerrains([x0, x1, z0, z1]: Rectangle, angle: number, out: number[]) {
        const local: Rectangle = [x0 - this.x_pos, x1 - this.x_pos, z0 - this.z_pos, z1 - this.z_pos];
        // Turning the rectangle by -45 degrees brings it to the grid's axes; the angle grows by 45
        // degrees in return.
        const bounds = HexMapTools.rotateAABB(local, -Math.PI / 4);
        this.collectTerrains(bounds, Math.abs(x0 - x1) / 2, Math.abs(z0 - z1) / 2, angle + Math.PI / 4, out);
    }

    protected override slotOffset(slot: number): number[] {
        const quarter = this.cellSize * HexCoordinates.squrt2 * 0.25;
        // The last place is the sum of the two before it: (q, -q) + (q, q) = (2q, 0).
        return [
            [0, 0],
            [quarter, -quarter],
            [quarter, quarter],
            [2 * quarter, 0],
        ][slot];
    }
}
