/*
 * Builds round shapes from rings of vertices joined by `Shape.sheet`. `lathe` and `ball` set their
 * final normals as they go, while `tube` starts with provisional ones and smooths them at the end.
 * In each ring the last vertex repeats the place of the first, so the sheets are left open and
 * still meet at the seam.
 */
import type { Paint } from './colour';
import { type Outline, type Point, pointsOf } from './flat';
import { Shape } from './shape';
import { add, cross, dot, radians, sub, TURN, times, unit, type Vec } from './vector';

/**
 * Lathe: turns a profile around the y axis, for pots, lamps, bodies or hats. Points are [radius, height] from the
 * bottom up. Where the profile turns by more than the crease angle, the edge stays sharp. For a sharp border between
 * colours, put two rings 0.005 apart.
 */
export function lathe(drawing: Outline, sides: number, paint: Paint, crease = 50): Shape {
    const shape = new Shape();
    const profile = pointsOf(drawing);
    const limit = Math.cos(radians(crease));
    const faces = profile.slice(1).map(([r, y], i): Point => {
        const [dr, dy] = [r - profile[i][0], y - profile[i][1]];
        const l = Math.hypot(dr, dy) || 1;
        // The segment's direction turned by 90 degrees, which points outwards only if the profile
        // runs from the bottom up.
        return [dy / l, -dr / l];
    });
    const soft = (a?: Point, b?: Point) => !!a && !!b && a[0] * b[0] + a[1] * b[1] > limit;
    const ring = ([r, y]: Point, [out, up]: Point) =>
        Array.from({ length: sides + 1 }, (_, i) => {
            const a = (i / sides) * TURN;
            const [sin, cos] = [Math.sin(a), Math.cos(a)];
            return shape.vertex([sin * r, y, cos * r], unit([sin * out, up, cos * out]), paint);
        });
    const normal = (point: Point, face: Point, next?: Point): Point => {
        // On the axis the whole ring shares one place, so it gets one normal, straight up or down.
        if (point[0] < 1e-6) return [0, Math.sign(face[1])];
        return next && soft(face, next) ? [face[0] + next[0], face[1] + next[1]] : face;
    };

    let upper: number[] = [];
    faces.forEach((face, i) => {
        // A soft edge reuses the previous ring with its averaged normal. A sharp one needs a
        // second ring at the same place, with the normal of this face alone.
        const lower = soft(faces[i - 1], face) ? upper : ring(profile[i], normal(profile[i], face));
        upper = ring(profile[i + 1], normal(profile[i + 1], face, faces[i + 1]));
        shape.sheet([lower, upper]);
    });
    return shape;
}

/**
 * Stands on y = 0. The profile turns by 45 degrees at each end of a bevel, less than the default
 * crease of 50, so the edges are shaded as round. With bevel 0 they are sharp.
 */
export const cylinder = (radius: number, height: number, bevel: number, sides: number, paint: Paint): Shape =>
    lathe(
        [
            [0, 0],
            [radius - bevel, 0],
            [radius, bevel],
            [radius, height - bevel],
            [radius - bevel, height],
            [0, height],
        ],
        sides,
        paint,
    );

export function ball(x: number, y: number, z: number, sides: number, rings: number, paint: Paint): Shape {
    const shape = new Shape();
    const rows = Array.from({ length: rings + 1 }, (_, j) => {
        const t = (Math.PI * j) / rings;
        return Array.from({ length: sides + 1 }, (_, i) => {
            const a = (i / sides) * TURN;
            const d: Vec = [Math.sin(t) * Math.sin(a), Math.cos(t), Math.sin(t) * Math.cos(a)];
            // Dividing by the radii keeps the normal perpendicular to the surface of a squashed
            // ball, so no radius may be 0.
            return shape.vertex([d[0] * x, d[1] * y, d[2] * z], unit([d[0] / x, d[1] / y, d[2] / z]), paint);
        });
    });
    return shape.sheet(rows);
}

/** A round tube through points, with one radius or one per point. `cap` is the number of rings in each round end. */
export function tube(path: Vec[] | number[], radius: number | number[], sides: number, paint: Paint, cap = 0): Shape {
    const shape = new Shape();
    const points =
        typeof path[0] === 'number'
            ? Array.from({ length: path.length / 3 }, (_, i) => path.slice(i * 3, i * 3 + 3) as Vec)
            : (path as Vec[]);
    const radii = points.map((_, i) => (typeof radius === 'number' ? radius : radius[i]));
    const last = points.length - 1;
    const tangents = points.map((_, i) => unit(sub(points[Math.min(i + 1, last)], points[Math.max(i - 1, 0)])));
    const rings: [centre: Vec, radius: number, tangent: Vec][] = [];
    const end = (i: number, k: number, side: number) => {
        // Rings of a hemisphere: with `cap` 2, the first lies 0.71 radii out and has 0.71 of the
        // radius, and the second is the tip. With `cap` 0 no ring is added, and the tube stays
        // open.
        const a = ((k / cap) * Math.PI) / 2;
        rings.push([
            add(points[i], times(tangents[i], side * Math.sin(a) * radii[i])),
            Math.cos(a) * radii[i],
            tangents[i],
        ]);
    };
    // Runs from the tip inwards, because the rings must follow each other along the tube.
    for (let k = cap; k >= 1; k--) end(0, k, -1);
    points.forEach((p, i) => {
        rings.push([p, radii[i], tangents[i]]);
    });
    for (let k = 1; k <= cap; k++) end(last, k, 1);

    // Must not be nearly parallel to the tube, or too little of it would remain after the
    // projection below.
    let across: Vec = Math.abs(tangents[0][1]) > 0.9 ? [1, 0, 0] : [0, 1, 0];
    const rows = rings.map(([centre, r, tangent]) => {
        // Takes the direction of the previous ring and removes only the part along the new
        // tangent. This lines up the corners of successive rings, so the tube doesn't twist.
        across = unit(sub(across, times(tangent, dot(across, tangent))));
        const side = cross(tangent, across);
        return Array.from({ length: sides + 1 }, (_, i) => {
            const a = (i / sides) * TURN;
            const normal = add(times(across, Math.cos(a)), times(side, Math.sin(a)));
            return shape.vertex(add(centre, times(normal, Math.max(r, 1e-5))), normal, paint);
        });
    });
    // `sheet` needs the provisional normals to turn the triangles outwards. They ignore the slope
    // of caps and of changing radii, so they are then recalculated from the faces.
    return shape.sheet(rows).smoothNormals();
}
