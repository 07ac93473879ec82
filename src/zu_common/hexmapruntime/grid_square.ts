import { GridSquareR } from './grid_square_r';
import { HexCoordinates } from './hex_coordinates';
import { HexMapTools, type Rectangle } from './hexmap_tools';

/** Square cells turned by 45 degrees. */
export class GridSquare extends GridSquareR {
    override computeContainTerrains([x0, x1, z0, z1]: Rectangle, angle: number, out: number[]) {
        const local: Rectangle = [x0 - this.x_pos, x1 - this.x_pos, z0 - this.z_pos, z1 - this.z_pos];
        const bounds = HexMapTools.rotateAABB(local, -Math.PI / 4);
        this.collectTerrains(bounds, Math.abs(x0 - x1) / 2, Math.abs(z0 - z1) / 2, angle + Math.PI / 4, out);
    }

    protected override slotOffset(slot: number): number[] {
        const quarter = this.cellSize * HexCoordinates.squrt2 * 0.25;
        return [
            [0, 0],
            [quarter, -quarter],
            [quarter, quarter],
            [2 * quarter, 0],
        ][slot];
    }
}
