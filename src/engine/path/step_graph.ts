/** Steps to the eight neighbours, in a circle: straight ones have even indices, diagonal ones odd indices. */
export const STEPS = [
    [1, 0],
    [1, 1],
    [0, 1],
    [-1, 1],
    [-1, 0],
    [-1, -1],
    [0, -1],
    [1, -1],
] as const;
export const STRAIGHT = 5;
export const DIAGONAL = 7;
export const costOf = (step: number) => (step & 1 ? DIAGONAL : STRAIGHT);

/** A value for each terrain id: 0 is blocked, all others are walkable. */
export type Terrain = Uint8Array | Uint16Array;

/** Returns the terrain id of a grid point. */
export type IdLayout = (column: number, row: number) => number;

export function layOutIds(columns: number, fourIdsACell: boolean): IdLayout {
    if (!fourIdsACell) return (column, row) => row * columns + column;
    return (column, row) => ((row >> 1) * (columns >> 1) + (column >> 1)) * 4 + (row & 1) * 2 + (column & 1);
}

/** The walkable points of a terrain, numbered without gaps, and the steps between them. */
export interface StepGraph {
    size: number;
    /** Terrain id of each point. */
    ids: Uint32Array;
    /** Eight entries per point, in the order of `STEPS`: the point that the step leads to, or -1. */
    next: Int32Array;
    /** The point of a terrain id, or -1. */
    pointOf(id: number): number;
    /** Whether the terrain still has the same walkable points. */
    fits(terrain: Terrain): boolean;
}

export function buildStepGraph(terrain: Terrain, rows: number, columns: number, idAt: IdLayout): StepGraph {
    const points = new Int32Array(terrain.length).fill(-1);
    const pointAt = (column: number, row: number) =>
        column < 0 || row < 0 || column >= columns || row >= rows ? -1 : (points[idAt(column, row)] ?? -1);

    const places: [column: number, row: number][] = [];
    for (let row = 0; row < rows; row++) {
        for (let column = 0; column < columns; column++) {
            const id = idAt(column, row);
            if (terrain[id]) points[id] = places.push([column, row]) - 1;
        }
    }

    const ids = new Uint32Array(places.length);
    const next = new Int32Array(places.length * 8);
    places.forEach(([column, row], point) => {
        ids[point] = idAt(column, row);
        STEPS.forEach(([x, z], step) => {
            // A diagonal step needs both points beside it to be walkable, so that no one cuts a corner.
            const squeezes = x !== 0 && z !== 0 && (pointAt(column + x, row) < 0 || pointAt(column, row + z) < 0);
            next[point * 8 + step] = squeezes ? -1 : pointAt(column + x, row + z);
        });
    });

    return {
        size: places.length,
        ids,
        next,
        pointOf: (id) => points[id] ?? -1,
        fits: (other) => other.length === points.length && points.every((point, id) => point >= 0 === other[id] > 0),
    };
}
