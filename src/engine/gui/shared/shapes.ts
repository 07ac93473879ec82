import type { Box } from './affine';
import type { Mesh } from './mesh';

/** Corner directions, clockwise from the lower right one. */
const corners = [
    [1, 1],
    [-1, 1],
    [-1, -1],
    [1, -1],
];

export const stepsFor = (radius: number, scale: number) =>
    radius > 0 ? Math.max(2, Math.ceil(Math.sqrt(radius * scale) * 1.2)) : 0;

/** Adds a ring of points along a rounded box, moved outwards by `push`. Returns the index of the first one. */
function ring(mesh: Mesh, [l, t, r, b]: Box, radius: number, steps: number, push: number, share: number) {
    const first = mesh.size;
    const round = Math.max(0, Math.min(radius, (r - l) / 2, (b - t) / 2));
    corners.forEach(([x, y], corner) => {
        const cx = x > 0 ? r - round : l + round;
        const cy = y > 0 ? b - round : t + round;
        for (let i = 0; i <= steps; i++) {
            const turn = ((corner + (steps ? i / steps : 0)) * Math.PI) / 2;
            const dx = steps ? Math.cos(turn) : x;
            const dy = steps ? Math.sin(turn) : y;
            mesh.point(cx + dx * (round + push), cy + dy * (round + push), 0, 0, share);
        }
    });
    return first;
}

function band(mesh: Mesh, inner: number, outer: number, count: number) {
    for (let i = 0; i < count; i++) {
        const next = (i + 1) % count;
        mesh.index.push(inner + i, outer + i, outer + next, inner + i, outer + next, inner + next);
    }
}

/** Adds a filled box. `soft` is half the width of its fading edge, which antialiases rounded and rotated boxes. */
export function fillBox(mesh: Mesh, box: Box, radius: number, scale: number, soft: number) {
    if (!radius && !soft) {
        mesh.quad(...box);
        return;
    }
    const steps = stepsFor(radius, scale);
    const count = 4 * (steps + 1);
    const inner = ring(mesh, box, radius, steps, -soft, 1);
    const outer = ring(mesh, box, radius, steps, soft, 0);
    for (let i = 2; i < count; i++) mesh.index.push(inner, inner + i - 1, inner + i);
    band(mesh, inner, outer, count);
}

/** Adds the frame between a box and the box inside its borders. */
export function frameBox(mesh: Mesh, box: Box, borders: Box, radius: number, scale: number, soft: number) {
    const [l, t, r, b] = box;
    const hole: Box = [l + borders[0], t + borders[1], r - borders[2], b - borders[3]];
    const steps = stepsFor(radius, scale);
    const count = 4 * (steps + 1);
    const within = Math.max(0, radius - Math.max(...borders));
    const outside = ring(mesh, box, radius, steps, -soft, 1);
    const inside = ring(mesh, hole, within, steps, soft, 1);
    band(mesh, inside, outside, count);
    if (!soft) return;
    band(mesh, outside, ring(mesh, box, radius, steps, soft, 0), count);
    band(mesh, inside, ring(mesh, hole, within, steps, -soft, 0), count);
}
