/*
 * Creates 2D outlines and turns them into flat or extruded shapes. `circle`, `star` and the like
 * return their corners without repeating the first, as `plate` and `fan` close the outline
 * themselves and fill it with triangles around the average of its points. `Shape.triangle` orders
 * corners by the normals given here, so an outline may run either way round. `sheet` and `slab`
 * join a grid of vertices instead.
 */
import type { Paint } from './colour';
import { Shape } from './shape';
import { radians, TURN, type Vec } from './vector';

export type Point = [x: number, y: number];
/** Points, or a flat list of their coordinates, which keeps long drawings short. */
export type Outline = Point[] | number[];

/**
 * The first element alone decides the form: [0, 0, 1, 0] becomes [[0, 0], [1, 0]]. Points are
 * returned as the same array, not as a copy.
 */
export const pointsOf = (outline: Outline): Point[] =>
    typeof outline[0] === 'number'
        ? Array.from({ length: outline.length / 2 }, (_, i) => [outline[i * 2], outline[i * 2 + 1]] as Point)
        : (outline as Point[]);

export const circle = (radius: number, corners: number, height = radius): Point[] =>
    Array.from({ length: corners }, (_, i) => {
        const a = (i / corners) * TURN;
        return [Math.cos(a) * radius, Math.sin(a) * height];
    });

export const star = (outer: number, inner: number, rays = 5): Point[] =>
    Array.from({ length: rays * 2 }, (_, i) => {
        // Starts at the top. Corners are half a ray apart, which is 36 degrees for 5 rays.
        const a = Math.PI / 2 + (i / rays) * Math.PI;
        const r = i % 2 ? inner : outer;
        return [Math.cos(a) * r, Math.sin(a) * r];
    });

export const heart = (size: number): Point[] =>
    Array.from({ length: 20 }, (_, i) => {
        const t = (i / 20) * TURN;
        // The result is exactly `size` wide. Its notch (t = 0) lies at 6.5 / 32 of `size` and its
        // tip, half a turn later, at -15.5 / 32.
        const y = 13 * Math.cos(t) - 5 * Math.cos(2 * t) - 2 * Math.cos(3 * t) - Math.cos(4 * t) + 1.5;
        return [(size * 16 * Math.sin(t) ** 3) / 32, (size * y) / 32];
    });

export function roundedRectangle(width: number, height: number, radius: number, steps = 3): Point[] {
    // Centres of the corner arcs. They swap sides if `radius` exceeds half the shorter side, so it
    // must not.
    const [x, y] = [width / 2 - radius, height / 2 - radius];
    const corners = [
        [x, y, 0],
        [-x, y, 90],
        [-x, -y, 180],
        [x, -y, 270],
    ];
    // The straight sides are simply the gaps between one arc and the next. With 3 steps there are
    // 16 points.
    return corners.flatMap(([cx, cy, start]) =>
        Array.from({ length: steps + 1 }, (_, i): Point => {
            const a = radians(start + (90 * i) / steps);
            return [cx + Math.cos(a) * radius, cy + Math.sin(a) * radius];
        }),
    );
}

/** Extrudes an outline in the xy plane, with a bevel in front. Lines from the middle to the points must stay inside. */
export function plate(drawing: Outline, depth: number, bevel: number, paint: Paint, back = true): Shape {
    const shape = new Shape();
    const outline = pointsOf(drawing);
    const n = outline.length;
    const middle = outline.reduce(([a, b], [x, y]) => [a + x / n, b + y / n], [0, 0]);
    const outward = outline.map(([x, y], i): Point => {
        const [before, after] = [outline[(i + n - 1) % n], outline[(i + 1) % n]];
        // The line from the previous to the next point, turned by 90 degrees; `side` flips it if
        // it points to the middle. At the corner (1, 1) of a square from -1 to 1 it is [2, 2], or
        // [-2, -2] if the outline runs clockwise, and both end as about [0.71, 0.71].
        const normal: Point = [after[1] - before[1], before[0] - after[0]];
        const l = Math.hypot(...normal) || 1;
        const side = normal[0] * (x - middle[0]) + normal[1] * (y - middle[1]) < 0 ? -1 : 1;
        return [(side * normal[0]) / l, (side * normal[1]) / l];
    });
    // Adds new vertices on each call, because a face and the edge need different normals at the
    // same place.
    const ring = (inset: number, z: number, normal: (i: number) => Vec) =>
        outline.map(([x, y], i) =>
            shape.vertex([x - outward[i][0] * inset, y - outward[i][1] * inset, z], normal(i), paint),
        );
    const face = (z: number, side: number, inset: number) => {
        const centre = shape.vertex([middle[0], middle[1], z], [0, 0, side], paint);
        const rim = ring(inset, z, () => [0, 0, side]);
        for (let i = 0; i < n; i++) shape.triangle(centre, rim[i], rim[(i + 1) % n]);
        return rim;
    };
    const edge = (i: number): Vec => [outward[i][0], outward[i][1], 0];
    const front = face(depth / 2, 1, bevel);
    // The bevel shares the front's rim, so its shading blends from front to side. With depth 0.1
    // and bevel 0.02, the rings lie at z = 0.05, 0.03 and -0.05. With bevel 0 the first two
    // coincide, their quads are dropped, and the edge is sharp.
    shape.sheet([front, ring(0, depth / 2 - bevel, edge), ring(0, -depth / 2, edge)], true);
    if (back) face(-depth / 2, -1, 0);
    return shape;
}

/** An extruded star without a back. */
export const badge = (size: number, paint: Paint, depth = 0.025): Shape =>
    plate(star(size, size * 0.48), depth, 0, paint, false);

/** A flat surface through rows of points in the xy plane, facing +z. */
export function sheet(rows: Point[][], paint: Paint): Shape {
    const shape = new Shape();
    return shape.sheet(rows.map((row) => row.map(([x, y]) => shape.vertex([x, y, 0], [0, 0, 1], paint))));
}

export const rectangle = (x0: number, y0: number, x1: number, y1: number, paint: Paint): Shape =>
    sheet(
        [
            [
                [x0, y0],
                [x1, y0],
            ],
            [
                [x0, y1],
                [x1, y1],
            ],
        ],
        paint,
    );

/** Fills an outline in the xy plane, facing +z. Lines from the middle to the points must stay inside. */
export function fan(drawing: Outline, paint: Paint): Shape {
    const shape = new Shape();
    const outline = pointsOf(drawing);
    const n = outline.length;
    // The mean of the points, not of the area: crowded points pull it towards them.
    const middle = outline.reduce(([a, b], [x, y]) => [a + x / n, b + y / n], [0, 0]);
    const toFront: Vec = [0, 0, 1];
    const centre = shape.vertex([middle[0], middle[1], 0], toFront, paint);
    const rim = outline.map(([x, y]) => shape.vertex([x, y, 0], toFront, paint));
    for (let i = 0; i < n; i++) shape.triangle(centre, rim[i], rim[(i + 1) % n]);
    return shape;
}

export const disc = (radius: number, corners: number, paint: Paint, height = radius): Shape =>
    fan(circle(radius, corners, height), paint);

/** A gleam: a star of four thin rays. */
export const gleamOf = (size: number, paint: Paint): Shape => fan(star(size, size * 0.22, 4), paint);

/** A flat piece of floor from one corner to the other. Smaller cells keep baked shade local. */
export function slab(x0: number, z0: number, x1: number, z1: number, y: number, paint: Paint, cell = 99): Shape {
    const shape = new Shape();
    // A length of 5 with `cell` 1.5 gives 3 cells. A negative length still gives one.
    const cells = (length: number) => Math.max(1, Math.round(length / cell));
    const [nx, nz] = [cells(x1 - x0), cells(z1 - z0)];
    return shape.sheet(
        Array.from({ length: nx + 1 }, (_, i) =>
            Array.from({ length: nz + 1 }, (_, j) =>
                shape.vertex([x0 + ((x1 - x0) * i) / nx, y, z0 + ((z1 - z0) * j) / nz], [0, 1, 0], paint),
            ),
        ),
    );
}
