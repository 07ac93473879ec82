import { RayTree } from './rays';
import type { Solid } from './solid';

export type Direction = [x: number, y: number, z: number];

/** Direction to the school's camera, which looks down by 45 degrees with a yaw of 125 degrees. */
const camera: Direction = [-0.5792, Math.SQRT1_2, 0.4056];
/** Direction to the sun. Triangles that only the sun sees are kept: without them shadows would have holes. */
const sun: Direction = [-0.032, 0.803, 0.595];

/** Converts a world direction to the space of a model that is rotated about y by `turn` degrees. */
function seenFrom([x, y, z]: Direction, turn: number): Direction {
    const a = (-turn * Math.PI) / 180;
    return [x * Math.cos(a) + z * Math.sin(a), y, z * Math.cos(a) - x * Math.sin(a)];
}

const SPREAD = 5;
/** Sample points in a triangle, in barycentric coordinates. */
const spots = Array.from({ length: SPREAD + 1 }, (_, i) =>
    Array.from({ length: SPREAD + 1 - i }, (_, j) => {
        const [u, v] = [0.02 + (0.94 * i) / SPREAD, 0.02 + (0.94 * j) / SPREAD];
        return [u, v, 1 - u - v];
    }),
).flat();

const FAR = 60;

/** Removes triangles that neither the camera nor the sun sees when the model stands at these rotations, in degrees. */
export function dropUnseen(solid: Solid, turns: number[]): void {
    dropHidden(
        solid,
        turns.flatMap((turn) => [seenFrom(camera, turn), seenFrom(sun, turn)]),
    );
}

/**
 * Removes triangles that aren't visible from any of these directions, which point from the model to the viewer.
 * Triangles with different numbers in `parts` never hide each other.
 */
export function dropHidden(solid: Solid, views: Direction[]): void {
    const { positions: p, indices, parts } = solid;
    const kept: number[] = [];
    for (const part of new Set(parts)) {
        const own = [];
        for (let i = 0; i < indices.length; i += 3) {
            if (parts[indices[i]] === part) own.push(indices[i], indices[i + 1], indices[i + 2]);
        }
        if (!own.length) continue;
        const tree = new RayTree(p, own);
        for (let i = 0; i < own.length; i += 3) {
            if (isSeen(p, own, i, tree, views)) kept.push(own[i], own[i + 1], own[i + 2]);
        }
    }
    solid.indices = Uint32Array.from(kept);
}

function isSeen(p: Float32Array, own: number[], i: number, tree: RayTree, directions: Direction[]): boolean {
    const [a, b, c] = [own[i] * 3, own[i + 1] * 3, own[i + 2] * 3];
    const [ux, uy, uz] = [p[b] - p[a], p[b + 1] - p[a + 1], p[b + 2] - p[a + 2]];
    const [vx, vy, vz] = [p[c] - p[a], p[c + 1] - p[a + 1], p[c + 2] - p[a + 2]];
    let [fx, fy, fz] = [uy * vz - uz * vy, uz * vx - ux * vz, ux * vy - uy * vx];
    const l = Math.hypot(fx, fy, fz);
    if (l < 1e-12) return false;
    [fx, fy, fz] = [fx / l, fy / l, fz / l];
    const facing = directions.filter(([x, y, z]) => x * fx + y * fy + z * fz > 0);
    return spots.some(([u, v, w]) => {
        const x = p[a] * u + p[b] * v + p[c] * w + fx * 0.002;
        const y = p[a + 1] * u + p[b + 1] * v + p[c + 1] * w + fy * 0.002;
        const z = p[a + 2] * u + p[b + 2] * v + p[c + 2] * w + fz * 0.002;
        return facing.some(([dx, dy, dz]) => tree.reach(x, y, z, dx, dy, dz, FAR) >= FAR);
    });
}
