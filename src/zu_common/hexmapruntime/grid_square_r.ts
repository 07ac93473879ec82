/*
 * Converts between positions, cells and terrain ids by arithmetic on a cell index that counts
 * along x first, then along z. With `enableEdge`, a cell owns four ids, 4 * index + slot: its
 * centre, its +x edge, its +z edge and the corner between them. Its other edges and corners belong
 * to neighbouring cells. The tables of the constructor and the arithmetic of the methods both rely
 * on this layout, so they must change together. `HexCoordinates` hands over results in static
 * fields, which have to be read before a later call replaces them.
 */
import { HexCoordinates } from './hex_coordinates';
import type { HexCell, Position } from './hexcell';
import { type GridDescription, HexGrid } from './hexgrid';
import { HexMapTools, type Rectangle } from './hexmap_tools';
import { Parame } from './parame';

/** Offsets of a cell's four places from its centre, in cell sizes and in the order of their terrain ids. */
const SLOTS = [
    [0, 0],
    [0.5, 0],
    [0, 0.5],
    [0.5, 0.5],
];

/** Square cells along the x and z axes. This is the kind that the game uses. */
export class GridSquareR extends HexGrid {
    /** By hit code: difference between the terrain id of the part that was hit and that of the cell. */
    private readonly partOffsets: number[];
    /**
     * By slot: differences between a terrain id and those of its eight neighbours, from -z to +z, each row from -x to
     * +x.
     */
    private readonly neighbours: number[][];

    constructor(cfg: GridDescription, terrain?: Uint8Array) {
        super(cfg, terrain);
        // Number of ids in one row of cells. For slot 0, the neighbour towards -x is at -3: one
        // cell back (-4), then that cell's +x edge (+1).
        const row = this.enableEdge ? 4 * this.cellWidth : this.cellWidth;
        this.partOffsets = listPartOffsets(row);
        this.neighbours = this.enableEdge
            ? [
                  [-row - 1, -row + 2, -row + 3, -3, 1, -1, 2, 3],
                  [-row + 1, -row + 2, -row + 5, -1, 3, 1, 2, 5],
                  [-5, -2, -1, -3, 1, row - 5, row - 2, row - 1],
                  [-3, -2, 1, -1, 3, row - 3, row - 2, row + 1],
              ]
            : [[-row - 1, -row, -row + 1, -1, 1, row - 1, row, row + 1]];
    }

    /** Computes the terrain id directly, without a hit code, since movements call this very often. */
    override rayCasterTerrainIDWithLocalPos(x: number, _y: number, z: number): number {
        const { cellSize } = this;
        const ix = Math.round(x / cellSize);
        const iz = Math.round(z / cellSize);
        if (!this.enableEdge) return this.baseIndex(ix, iz);
        const dx = x - cellSize * ix;
        const dz = z - cellSize * iz;
        const limit = (1 - this.cellEdge) * cellSize * 0.5;
        // `column` and `row` count half cells, so odd values stand for edges and corners. With
        // `cellSize` 1, `cellEdge` 0.5, `minIX` 0 and z at the centre of the first row, x = 0.7
        // gives ix = 1 and dx = -0.3, which is beyond the limit of 0.25. `column` drops from 2 to
        // 1, and the id is 1: the +x edge of cell 0.
        let column = 2 * (ix - this.minIX);
        let row = 2 * (iz - this.minIZ);
        // A position exactly on the limit can hit a corner, but not an edge.
        const isCorner = Math.abs(dx) >= limit && Math.abs(dz) >= limit;
        if (dx > limit || (isCorner && dx > 0)) column++;
        else if (dx < -limit || isCorner) column--;
        if (dz > limit || (isCorner && dz > 0)) row++;
        else if (dz < -limit || isCorner) row--;
        return 4 * ((row >> 1) * this.cellWidth + (column >> 1)) + 2 * (row & 1) + (column & 1);
    }

    /**
     * There is no tolerance: with `cellSize` 1 and `x_pos` 0, an x of 2.5 passes and 2.49 doesn't.
     * The height is ignored.
     */
    override isPlace(position: ArrayLike<number>): boolean {
        const half = this.cellSize / 2;
        return (
            Number.isInteger((position[0] - this.x_pos) / half) && Number.isInteger((position[2] - this.z_pos) / half)
        );
    }

    /**
     * Accepts the eight places around `from`, diagonals included, and also `from` itself, as both
     * differences may be 0. They must match half a cell exactly.
     */
    override isStep(from: ArrayLike<number>, to: ArrayLike<number>): boolean {
        const half = this.cellSize / 2;
        const dx = Math.abs(to[0] - from[0]);
        const dz = Math.abs(to[2] - from[2]);
        return this.enableEdge && this.isRotate && (dx === 0 || dx === half) && (dz === 0 || dz === half);
    }

    /**
     * Unlike a terrain id, which is computed, the result has to be present in `map`; otherwise it
     * is undefined.
     */
    override rayCasterWithLocalPos(x: number, y: number, z: number): HexCell | undefined {
        HexCoordinates.FormatBaseCellFromPixelPosition(x, y, z, this.cellSize, false, this.isRotate);
        const [ix, iy, iz] = HexCoordinates.TempBaseCell;
        const hit = this.enableEdge ? this.hitWithin(ix, iz, x, y, z) : Parame.RSquareType;
        HexCoordinates.FormatShareOwnerListWithTypeS(ix, iy, iz, hit);
        return this.map.get(HexCoordinates.FormatCellName(HexCoordinates.TempShareOwnerList));
    }

    /** Returns the same array for each call with the same id, so it must not be changed. */
    override getPositionByTerrainID(id: number): Position {
        const known = this.terrainPosMap.get(id);
        if (known) return known;
        // With edges and a `cellWidth` of 10, id 47 gives base 11 and row 1, so the cell is (minIX
        // + 1, minIZ + 1) and the slot is 47 - 44 = 3.
        const base = this.enableEdge ? Math.floor(id / 4) : id;
        const row = Math.floor(base / this.cellWidth);
        const ix = base - row * this.cellWidth + this.minIX;
        const iz = row + this.minIZ;
        HexCoordinates.ComputeBaseCellLocalPos(ix, 0, iz, this.cellSize, false, this.isRotate);
        const [dx, dz] = this.enableEdge ? this.slotOffset(id - 4 * base) : SLOTS[0];
        const position: Position = [
            HexCoordinates.TempFX + dx + this.x_pos,
            this.y_pos,
            HexCoordinates.TempFZ + dz + this.z_pos,
        ];
        this.terrainPosMap.set(id, position);
        return position;
    }

    override getTerrrainIDByCellAndType(ix: number, _iy: number, iz: number, hit: Parame): number {
        const base = this.baseIndex(ix, iz);
        return this.enableEdge ? 4 * base + this.partOffsets[hit] : base;
    }

    /**
     * Appends to `out` without clearing it. The ids aren't checked against the borders of the
     * grid.
     */
    override getNearTerrainIDByTerrainID(id: number, out: number[]) {
        const slot = this.enableEdge ? id - 4 * Math.floor(id / 4) : 0;
        for (const step of this.neighbours[slot]) out.push(id + step);
    }

    /**
     * Entry d of the result holds the cells d steps away, where a diagonal counts as one step;
     * entry 0 is `cell` itself. A distance below 1 gives an empty list, without `cell`. Cells that
     * aren't found are left out, so a ring can be empty.
     */
    override searchBaseCellsByDistance(cell: HexCell, distance: number): HexCell[][] {
        if (distance < 1) return [];
        const [x, y, z] = cell.shareOwnInfo;
        const rings = [[cell]];
        for (let d = 1; d <= distance; d++) {
            const ring = new Set<HexCell>();
            // Each of the four entries follows a full side of 2d + 1 cells, so corners come up
            // twice and the set drops the repeats: for d = 1, twelve lookups give at most eight
            // cells.
            for (let k = 0; k <= 2 * d; k++) {
                for (const [ix, iz] of [
                    [x + d, z + d - k],
                    [x - d, z + d - k],
                    [x + d - k, z + d],
                    [x + d - k, z - d],
                ]) {
                    const found = this.searchBaseCellWithShareInfo(ix, y, iz);
                    if (found) ring.add(found);
                }
            }
            rings.push([...ring]);
        }
        return rings;
    }

    override computeContainTerrains([x0, x1, z0, z1]: Rectangle, angle: number, out: number[]) {
        const local: Rectangle = [x0 - this.x_pos, x1 - this.x_pos, z0 - this.z_pos, z1 - this.z_pos];
        this.collectTerrains(local, Math.abs(x0 - x1) / 2, Math.abs(z0 - z1) / 2, angle, out);
    }

    /** `bounds` is parallel to the axes of the grid. The half sizes are those of the rectangle before its rotation. */
    protected collectTerrains(bounds: Rectangle, halfWidth: number, halfDepth: number, angle: number, out: number[]) {
        const size = this.cellSize;
        const [bx0, bx1, bz0, bz1] = bounds;
        // With edges, a cell whose centre lies before the lower bound can still have a place
        // inside: for a bound of 0.3 cells, cell 0 has one at 0.5, and rounding up would miss it.
        // The upper bound is rounded down in both cases, because no place comes before the centre
        // of its cell.
        const lowest = this.enableEdge ? Math.floor : Math.ceil;
        const fromX = Math.max(lowest(Math.min(bx0, bx1) / size), this.minIX);
        const toX = Math.min(Math.floor(Math.max(bx0, bx1) / size), this.maxIX);
        const fromZ = Math.max(lowest(Math.min(bz0, bz1) / size), this.minIZ);
        const toZ = Math.min(Math.floor(Math.max(bz0, bz1) / size), this.maxIZ);
        const centreX = (bx0 + bx1) / 2;
        const centreZ = (bz0 + bz1) / 2;
        // Without edges, the loops below visit only centres within the bounds, so a rectangle that
        // is practically not rotated needs no further test.
        const straight = !this.enableEdge && Math.abs(angle) < 0.01;
        const cos = Math.cos(angle);
        const sin = Math.sin(angle);
        const turned = [0, 0];
        // Expects a position relative to the centre of the rectangle, from which the half sizes
        // are measured.
        const contains = (x: number, z: number) => {
            if (straight) return true;
            HexMapTools.rotatePos(cos, sin, x, z, this.enableEdge, turned);
            return HexMapTools.checkRectContainPosition(halfWidth, halfDepth, turned[0], turned[1]);
        };
        const slots = this.enableEdge ? SLOTS : SLOTS.slice(0, 1);
        for (let iz = fromZ; iz <= toZ; iz++) {
            for (let ix = fromX; ix <= toX; ix++) {
                const first = this.baseIndex(ix, iz) * slots.length;
                slots.forEach(([dx, dz], slot) => {
                    if (contains(size * (ix + dx) - centreX, size * (iz + dz) - centreZ)) out.push(first + slot);
                });
            }
        }
    }

    /** Offset of one of the four places from the centre of its cell, in world units. */
    protected slotOffset(slot: number): number[] {
        // Used for world positions, so a turned grid overrides it. `collectTerrains` works along
        // the grid's own axes and reads `SLOTS` directly.
        const [x, z] = SLOTS[slot];
        return [x * this.cellSize, z * this.cellSize];
    }

    /**
     * Doesn't check its arguments: an `ix` past the last column would give a cell of the next row,
     * so `collectTerrains` limits its ranges first.
     */
    protected baseIndex(ix: number, iz: number): number {
        return (iz - this.minIZ) * this.cellWidth + (ix - this.minIX);
    }

    protected hitWithin(ix: number, iz: number, x: number, y: number, z: number): Parame {
        // The hit test gets a position relative to the centre of the cell, which this call leaves
        // in `TempFX` and `TempFZ`.
        HexCoordinates.ComputeBaseCellLocalPos(ix, 0, iz, this.cellSize, false, this.isRotate);
        const dx = x - HexCoordinates.TempFX;
        const dz = z - HexCoordinates.TempFZ;
        return HexCoordinates.CheckHitCellType(dx, y, dz, this.cellEdge, this.cellSize, false, this.isRotate);
    }
}

/**
 * `row` is the number of ids in a row of cells. The four codes of each group must be consecutive:
 * edges in the order +x, -z, -x, +z, then corners from +x+z by way of -z to -x+z. The -z edge, for
 * example, is slot 2 of the cell one row back, hence 2 - row. Codes outside these groups keep 0,
 * the cell's own id.
 */
function listPartOffsets(row: number): number[] {
    const offsets = new Array(Parame.SquarePointType4 + 1).fill(0);
    for (const [edge, point] of [
        [Parame.RSquareEdgeType1, Parame.RSquarePointType1],
        [Parame.SquareEdgeType1, Parame.SquarePointType1],
    ]) {
        offsets.splice(edge, 4, 1, 2 - row, -3, 2);
        offsets.splice(point, 4, 3, 3 - row, -row - 1, -1);
    }
    return offsets;
}
