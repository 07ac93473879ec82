/*
 * Darkens a solid's vertex colours in place where other surfaces are close. For a vertex that
 * triangles use, `closeness` sends rays over the hemisphere above it into a `RayTree` and averages
 * how near the hits are, and the last loop turns that into a light factor for the colour. Vertices
 * with the same place and normal share one result through `known`.
 */
import type { Shading } from 'content/models/kit/model';
import { RayTree } from './rays';
import type { Solid } from './solid';

const RAYS = 72;

/** Cosine-weighted ray directions in the hemisphere above a surface. */
const directions = Array.from({ length: RAYS }, (_, i) => {
    // The squared radius grows evenly, so the rays crowd towards the normal by themselves and
    // `closeness` can take a plain average.
    const r = Math.sqrt((i + 0.5) / RAYS);
    const a = i * 2.399963;
    return [r * Math.cos(a), r * Math.sin(a), Math.sqrt(1 - r * r)];
});

/** Bakes ambient occlusion into the vertex colours. */
export function bakeShade(solid: Solid, { reach, strength, tint, grounded }: Shading): void {
    const { positions: p, normals: n, colours, shades, indices } = solid;
    const tree = new RayTree(p, indices);
    const known = new Map<string, number>();

    const closeness = (x: number, y: number, z: number, nx: number, ny: number, nz: number) => {
        // Two tangents of the surface.
        const flat = Math.abs(ny) > 0.9;
        let [ax, ay, az] = flat ? [0, nz, -ny] : [-nz, 0, nx];
        const l = Math.hypot(ax, ay, az) || 1;
        [ax, ay, az] = [ax / l, ay / l, az / l];
        const [bx, by, bz] = [ny * az - nz * ay, nz * ax - nx * az, nx * ay - ny * ax];
        let sum = 0;
        for (const [u, v, w] of directions) {
            const dx = ax * u + bx * v + nx * w;
            const dy = ay * u + by * v + ny * w;
            const dz = az * u + bz * v + nz * w;
            let distance = tree.reach(x, y, z, dx, dy, dz, reach);
            // The ground counts as an endless plane at y = 0: from y = 0.5, a ray with dy = -0.5
            // meets it after 1 unit.
            if (grounded && dy < -1e-3) distance = Math.min(distance, Math.max(0, -y / dy));
            if (distance < reach) sum += 1 - (distance / reach) ** 1.2;
        }
        return sum / RAYS;
    };

    // The set keeps a vertex shared by several triangles from being darkened more than once.
    for (const i of new Set(indices)) {
        if (shades[i] <= 0) continue;
        const [nx, ny, nz] = [n[i * 3], n[i * 3 + 1], n[i * 3 + 2]];
        const [x, y, z] = [p[i * 3] + nx * 0.012, p[i * 3 + 1] + ny * 0.012, p[i * 3 + 2] + nz * 0.012];
        const key = [x, y, z, nx, ny, nz].map((value) => Math.round(value * 500)).join();
        let near = known.get(key);
        if (near === undefined) {
            near = closeness(x, y, z, nx, ny, nz);
            known.set(key, near);
        }
        const light = Math.max(0, 1 - near * strength * shades[i]);
        for (let k = 0; k < 3; k++) colours[i * 3 + k] *= tint[k] + (1 - tint[k]) * light;
    }
}
