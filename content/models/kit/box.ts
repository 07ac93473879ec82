/*
 * Makes the boxy solids that other models are assembled from, writing vertices, normals and paint
 * into a `Shape`. `box` and `bar` cut their edges with flat chamfers and rely on normals to make
 * them look round, while `cushion` really bends the surface. `box` and `cushion` are centred on
 * the origin; `block` and `pillow` wrap them and lift them by half their height.
 */
import type { Paint } from './colour';
import { Shape } from './shape';
import { add, times, unit, type Vec } from './vector';

const SIDES = [-1, 1];

/**
 * A box with chamfered edges, centred on the origin. Each vertex has the normal of its flat face, so the chamfers are
 * shaded like round edges.
 */
export function box(width: number, height: number, depth: number, bevel: number, paint: Paint): Shape {
    const shape = new Shape();
    const half = [width / 2, height / 2, depth / 2];
    // Held to 98 percent of the smallest half size, so that no flat face shrinks to nothing. A box
    // 0.02 high with a bevel of 0.02 gets 0.0098.
    const b = Math.min(bevel, ...half.map((h) => h * 0.98));
    /** Returns the index of a corner's vertex whose normal lies along `axis`. */
    const corner = (axis: number, [x, y, z]: number[]) => axis * 8 + (x + 1) * 2 + (y + 1) + (z + 1) / 2;
    // Puts each sign at the place of its axis, so the faces and edges below can be written once
    // for all three directions.
    const signs = (...pairs: [axis: number, sign: number][]) => {
        const s = [0, 0, 0];
        for (const [axis, sign] of pairs) s[axis] = sign;
        return s;
    };

    // Makes 24 vertices, three for each corner. The nesting must match the formula in `corner`:
    // axis 1 at (1, -1, 1) is vertex 8 + 4 + 0 + 1 = 13. Another order of loops, or of `SIDES`,
    // would join the wrong points.
    for (let axis = 0; axis < 3; axis++) {
        for (const x of SIDES) {
            for (const y of SIDES) {
                for (const z of SIDES) {
                    const s = [x, y, z];
                    // The vertex lies on the outer face along its own axis and is drawn in by the
                    // bevel along the other two. The space left between the faces is what the
                    // chamfers fill.
                    const position = half.map((h, i) => s[i] * (i === axis ? h : h - b)) as Vec;
                    const normal: Vec = [0, 0, 0];
                    normal[axis] = s[axis];
                    shape.vertex(position, normal, paint);
                }
            }
        }
    }
    for (let a = 0; a < 3; a++) {
        const [u, v] = [(a + 1) % 3, (a + 2) % 3];
        for (const side of SIDES) {
            const at = (su: number, sv: number) => corner(a, signs([a, side], [u, su], [v, sv]));
            shape.quad(at(-1, -1), at(1, -1), at(1, 1), at(-1, 1));
            // Without a bevel the three vertices of a corner coincide, and chamfers would have no
            // area.
            if (b <= 0) continue;
            // Joins this face only to its neighbours along `u`. Over three axes, two sides and two
            // neighbours that makes 12 chamfers, one for each edge.
            for (const other of SIDES) {
                const edge = (axis: number, along: number) => corner(axis, signs([a, side], [u, other], [v, along]));
                shape.quad(edge(a, -1), edge(a, 1), edge(u, 1), edge(u, -1));
            }
        }
    }
    if (b > 0) {
        for (const x of SIDES) {
            for (const y of SIDES) {
                for (const z of SIDES) {
                    const s = [x, y, z];
                    // Closes the small gap that the three chamfers leave at each corner.
                    shape.triangle(corner(0, s), corner(1, s), corner(2, s));
                }
            }
        }
    }
    return shape;
}

/** A box that stands on the ground. */
export const block = (width: number, height: number, depth: number, bevel: number, paint: Paint): Shape =>
    box(width, height, depth, bevel, paint).move(0, height / 2, 0);

/**
 * A long chamfered bar along x. Has a cross-section about every 0.6: ambient occlusion is baked per vertex, and would
 * otherwise spread over the whole bar.
 */
export function bar(width: number, height: number, depth: number, bevel: number, paint: Paint): Shape {
    const shape = new Shape();
    const [h, d, b] = [height / 2, depth / 2, Math.min(bevel, height * 0.49, depth * 0.49)];
    // Two points for each long side, in the order top, back, bottom, front. The caps below count
    // on this order.
    const outline: [y: number, z: number, normal: Vec][] = [
        [h, d - b, [0, 1, 0]],
        [h, b - d, [0, 1, 0]],
        [h - b, -d, [0, 0, -1]],
        [b - h, -d, [0, 0, -1]],
        [-h, b - d, [0, -1, 0]],
        [-h, d - b, [0, -1, 0]],
        [b - h, d, [0, 0, 1]],
        [h - b, d, [0, 0, 1]],
    ];
    // At least one step, so even a very short bar has two rows. A width of 2 gives 3 steps and 4
    // rows.
    const steps = Math.max(1, Math.round(width / 0.6));
    const rows = Array.from({ length: steps + 1 }, (_, i) => {
        const x = b - width / 2 + ((width - 2 * b) * i) / steps;
        return outline.map(([y, z, normal]) => shape.vertex([x, y, z], normal, paint));
    });
    // The outline doesn't repeat its first point, so the last chamfer, from point 7 back to point
    // 0, depends on the closing flag.
    shape.sheet(rows, true);
    for (const side of SIDES) {
        const ring = rows[side < 0 ? 0 : steps];
        const cap = [
            [h - b, d - b],
            [h - b, b - d],
            [b - h, b - d],
            [b - h, d - b],
        ].map(([y, z]) => shape.vertex([(side * width) / 2, y, z], [side, 0, 0], paint));
        shape.quad(cap[0], cap[1], cap[2], cap[3]);
        // Cap corner `i` belongs to the outline points `2i` and `2i + 1`. The quad forms the
        // chamfer along that side, the triangle fills the corner to the next side, and the
        // remainder by 8 leads the last one back to point 0.
        for (let i = 0; i < 4; i++) {
            const next = (i + 1) % 4;
            shape.quad(ring[i * 2], ring[i * 2 + 1], cap[next], cap[i]);
            shape.triangle(ring[i * 2 + 1], ring[(i * 2 + 2) % 8], cap[next]);
        }
    }
    return shape;
}

/** A box with truly round edges: cushions, appliances, table tops. */
export function cushion(
    width: number,
    height: number,
    depth: number,
    radius: number,
    steps: number,
    paint: Paint,
): Shape {
    const shape = new Shape();
    const half = [width / 2, height / 2, depth / 2];
    // At the limit the flat part disappears along the shortest side, which becomes fully round.
    const r = Math.min(radius, ...half);
    // Gives the grid lines along one direction: a fan of slopes at one end, then its mirror image
    // at the other, with the flat part between. The tangent spaces them by equal angles, so 2
    // steps give 0, 0.414 and 1. `steps` must be at least 1, as 0 would divide zero by zero.
    const line = (h: number): [place: number, slope: number][] => {
        const slopes = Array.from({ length: steps + 1 }, (_, i) => Math.tan(((Math.PI / 4) * i) / steps));
        return [
            ...slopes.map((s): [number, number] => [r - h, -s]).reverse(),
            ...slopes.map((s): [number, number] => [h - r, s]),
        ];
    };
    for (let axis = 0; axis < 3; axis++) {
        const [u, v] = [(axis + 1) % 3, (axis + 2) % 3];
        for (const side of SIDES) {
            const rows = line(half[u]).map(([placeU, slopeU]) =>
                line(half[v]).map(([placeV, slopeV]) => {
                    const centre: Vec = [0, 0, 0];
                    const direction: Vec = [0, 0, 0];
                    // Starts from the box shrunk by the radius and goes outward by `r` along the
                    // normal. Slopes end at 1, which is 45 degrees, where the neighbouring face
                    // arrives at the same point with the same normal. The six sheets therefore
                    // meet without a gap or a visible edge, though they share no vertices.
                    [centre[axis], centre[u], centre[v]] = [side * (half[axis] - r), placeU, placeV];
                    [direction[axis], direction[u], direction[v]] = [side, slopeU, slopeV];
                    const normal = unit(direction);
                    return shape.vertex(add(centre, times(normal, r)), normal, paint);
                }),
            );
            shape.sheet(rows);
        }
    }
    return shape;
}

/** A cushion that stands on the ground. */
export const pillow = (
    width: number,
    height: number,
    depth: number,
    radius: number,
    steps: number,
    paint: Paint,
): Shape => cushion(width, height, depth, radius, steps, paint).move(0, height / 2, 0);
