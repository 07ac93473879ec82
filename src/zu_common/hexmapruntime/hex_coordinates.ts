import { Parame } from './parame';

const ROOT_HALF = Math.SQRT1_2;

/**
 * Cells that share an edge, as offsets [x, z] from the cell that was hit. The key is the last digit of the `Parame`
 * value.
 */
const EDGE_OWNERS: Record<number, number[][]> = {
    1: [
        [0, 0],
        [1, 0],
    ],
    2: [
        [0, -1],
        [0, 0],
    ],
    3: [
        [-1, 0],
        [0, 0],
    ],
    4: [
        [0, 0],
        [0, 1],
    ],
};
/** Like `EDGE_OWNERS`, for the cells that share a corner. */
const POINT_OWNERS: Record<number, number[][]> = {
    1: [
        [0, 0],
        [1, 0],
        [0, 1],
        [1, 1],
    ],
    2: [
        [0, -1],
        [1, -1],
        [0, 0],
        [1, 0],
    ],
    3: [
        [-1, -1],
        [0, -1],
        [-1, 0],
        [0, 0],
    ],
    4: [
        [-1, 0],
        [0, 0],
        [-1, 1],
        [0, 1],
    ],
};
const SELF = [[0, 0]];

/** Rounds to the nearest integer, halves up, and never returns -0. */
const round = (value: number) => Math.round(value) + 0;

/**
 * Converts between positions on the ground and cells. Functions without a return value leave their result in the `Temp`
 * fields until the next call.
 */
export const HexCoordinates = {
    sin45: ROOT_HALF,
    cos45: ROOT_HALF,
    squrt2: Math.SQRT2,
    squrt3: Math.sqrt(3),

    TempBaseCell: [0, 0, 0],
    TempShareOwnerList: [] as number[],
    TempFX: 0,
    TempFY: 0,
    TempFZ: 0,

    FormatBaseCellFromPixelPosition(
        x: number,
        _y: number,
        z: number,
        cellSize: number,
        isHex: boolean,
        isRotate: boolean,
    ) {
        const cell = HexCoordinates.TempBaseCell;
        if (isHex) {
            nearestHexagon(x / cellSize, z / cellSize, isRotate, cell);
        } else if (isRotate) {
            cell[0] = round(x / cellSize);
            cell[2] = round(z / cellSize);
        } else {
            cell[0] = round((ROOT_HALF * x - ROOT_HALF * z) / cellSize);
            cell[2] = round((ROOT_HALF * x + ROOT_HALF * z) / cellSize);
        }
    },

    ComputeBaseCellLocalPos(ix: number, _iy: number, iz: number, cellSize: number, isHex: boolean, isRotate: boolean) {
        const root3 = HexCoordinates.squrt3;
        HexCoordinates.TempFY = 0;
        if (!isHex) {
            const a = cellSize * ix;
            const b = cellSize * iz;
            HexCoordinates.TempFX = isRotate ? a : ROOT_HALF * a + ROOT_HALF * b;
            HexCoordinates.TempFZ = isRotate ? b : -ROOT_HALF * a + ROOT_HALF * b;
        } else if (isRotate) {
            HexCoordinates.TempFX = cellSize * 1.5 * ix;
            HexCoordinates.TempFZ = cellSize * ((root3 / 2) * ix + root3 * iz);
        } else {
            HexCoordinates.TempFX = cellSize * (root3 * ix + (root3 / 2) * iz);
            HexCoordinates.TempFZ = cellSize * 1.5 * iz;
        }
    },

    /** Returns what an offset from a cell's centre hits: the cell or, for squares, also one of its edges or corners. */
    CheckHitCellType(
        dx: number,
        _dy: number,
        dz: number,
        cellEdge: number,
        cellSize: number,
        isHex: boolean,
        isRotate: boolean,
    ): Parame {
        if (isHex) return isRotate ? Parame.RHexType : Parame.HexType;
        const x = isRotate ? dx : ROOT_HALF * dx - ROOT_HALF * dz;
        const z = isRotate ? dz : ROOT_HALF * dx + ROOT_HALF * dz;
        const limit = (1 - cellEdge) * cellSize * 0.5;
        const atX = Math.abs(x) >= limit;
        const atZ = Math.abs(z) >= limit;
        if (atX && atZ) {
            const first = isRotate ? Parame.RSquarePointType1 : Parame.SquarePointType1;
            if (z > 0) return x > 0 ? first : first + 3;
            return x > 0 ? first + 1 : first + 2;
        }
        const firstEdge = isRotate ? Parame.RSquareEdgeType1 : Parame.SquareEdgeType1;
        if (x > limit) return firstEdge;
        if (x < -limit) return firstEdge + 2;
        if (z > limit) return firstEdge + 3;
        if (z < -limit) return firstEdge + 1;
        return isRotate ? Parame.RSquareType : Parame.SquareType;
    },

    FormatShareOwnerListWithTypeS(ix: number, _iy: number, iz: number, hit: Parame) {
        const isShared = hit >= Parame.RSquareEdgeType1 && hit <= Parame.SquarePointType4;
        const family = Math.floor(hit / 10) % 2 ? EDGE_OWNERS : POINT_OWNERS;
        const owners = (isShared && family[hit % 10]) || SELF;
        HexCoordinates.TempShareOwnerList = owners.flatMap(([x, z]) => [ix + x, 0, iz + z]);
    },

    FormatShareOwnerListWithType(ix: number, iy: number, iz: number, hit: Parame, isHex: boolean, _isRotate: boolean) {
        if (isHex) HexCoordinates.TempShareOwnerList = [ix, 0, iz];
        else HexCoordinates.FormatShareOwnerListWithTypeS(ix, iy, iz, hit);
    },

    FormatCellName(owners: number[]): string {
        return `[${owners.join(',')}]`;
    },

    /**
     * Returns the number of steps between two cells, given as [x, y, z] indices (cube coordinates for hexagons). On
     * squares turned by 45 degrees (`isRotate` is false), a diagonal step counts as two if x and z change in the same
     * direction.
     */
    ComputeBaseCellDistance(a: number[], b: number[], isHex: boolean, isRotate: boolean): number {
        const x = a[0] - b[0];
        const y = a[1] - b[1];
        const z = a[2] - b[2];
        if (!isHex && !isRotate && x * z > 0) return Math.abs(x) + Math.abs(y) + Math.abs(z);
        return Math.max(Math.abs(x), Math.abs(y), Math.abs(z));
    },
};

/** Inverts `ComputeBaseCellLocalPos`, then rounds the cube coordinates so that they still add up to 0. */
function nearestHexagon(x: number, z: number, isRotate: boolean, out: number[]) {
    const root3 = HexCoordinates.squrt3;
    const q = isRotate ? x / 1.5 : x / root3 - z / 3;
    const r = isRotate ? z / root3 - x / 3 : z / 1.5;
    let ix = round(q);
    let iz = round(r);
    const rest = round(-q - r);
    const offX = Math.abs(ix - q);
    const offZ = Math.abs(iz - r);
    const offY = Math.abs(rest + q + r);
    if (offX > offZ && offX > offY) ix = -iz - rest + 0;
    else if (offZ > offY) iz = -ix - rest + 0;
    out[0] = ix;
    out[2] = iz;
}
