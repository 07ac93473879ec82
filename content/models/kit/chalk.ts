/*
 * Turns polylines and short texts into flat coloured triangles at z = 0. `write` looks up the
 * polylines of each character, scales them into place and hands them to `stroke`, which lays one
 * quad along each segment. `arc` yields only points, which can be passed to `stroke` as a drawing.
 */
import type { Colour } from './colour';
import { type Outline, type Point, pointsOf } from './flat';
import { Shape } from './shape';
import { radians, type Vec } from './vector';

/** A flat line in the xy plane that faces +z. */
export function stroke(drawing: Outline, width: number, colour: Colour): Shape {
    const shape = new Shape();
    const points = pointsOf(drawing);
    const toFront: Vec = [0, 0, 1];
    points.slice(1).forEach(([x1, y1], i) => {
        const [x0, y0] = points[i];
        // Two equal points have length 0; dividing by 1 instead avoids NaN, and `quad` then drops
        // the segment for lack of area.
        const l = Math.hypot(x1 - x0, y1 - y0) || 1;
        const [ux, uy] = [((x1 - x0) / l) * width, ((y1 - y0) / l) * width];
        // Each end reaches 0.3 widths beyond its point, so that neighbouring segments overlap at a
        // bend. From (0, 0) to (1, 0) with width 0.1, the quad spans x from -0.03 to 1.03 and y
        // from -0.05 to 0.05.
        const corners = [
            [x0 - uy / 2 - ux * 0.3, y0 + ux / 2 - uy * 0.3],
            [x0 + uy / 2 - ux * 0.3, y0 - ux / 2 - uy * 0.3],
            [x1 + uy / 2 + ux * 0.3, y1 - ux / 2 + uy * 0.3],
            [x1 - uy / 2 + ux * 0.3, y1 + ux / 2 + uy * 0.3],
        ].map(([x, y]) => shape.vertex([x, y, 0], toFront, colour));
        shape.quad(corners[0], corners[1], corners[2], corners[3]);
    });
    return shape.shade(0);
}

/**
 * Both ends are included, so the default full turn comes back to its first point, which closes the
 * line when stroked.
 */
export const arc = (x: number, y: number, radius: number, steps = 12, from = 0, to = 360): Point[] =>
    Array.from({ length: steps + 1 }, (_, i) => {
        const a = radians(from + ((to - from) * i) / steps);
        return [x + Math.cos(a) * radius, y + Math.sin(a) * radius];
    });

/** Strokes of each character in a cell one unit high. */
const letters: Record<string, Point[][]> = {
    // biome-ignore-start format: a drawing
    '1': [
        [
            [0.2, 0.8],
            [0.45, 1],
            [0.45, 0],
        ],
    ],
    '2': [
        [
            [0, 0.8],
            [0.2, 1],
            [0.5, 1],
            [0.65, 0.75],
            [0, 0],
            [0.7, 0],
        ],
    ],
    '3': [
        [
            [0, 0.95],
            [0.4, 1],
            [0.6, 0.78],
            [0.3, 0.55],
            [0.65, 0.3],
            [0.4, 0],
            [0, 0.05],
        ],
    ],
    '+': [
        [
            [0, 0.45],
            [0.6, 0.45],
        ],
        [
            [0.3, 0.75],
            [0.3, 0.15],
        ],
    ],
    '=': [
        [
            [0, 0.6],
            [0.6, 0.6],
        ],
        [
            [0, 0.3],
            [0.6, 0.3],
        ],
    ],
    A: [
        [
            [0, 0],
            [0.35, 1],
            [0.7, 0],
        ],
        [
            [0.15, 0.4],
            [0.55, 0.4],
        ],
    ],
    B: [
        [
            [0, 0],
            [0, 1],
            [0.45, 0.95],
            [0.5, 0.65],
            [0, 0.52],
            [0.55, 0.4],
            [0.55, 0.08],
            [0, 0],
        ],
    ],
    C: [
        [
            [0.65, 0.85],
            [0.35, 1],
            [0.05, 0.75],
            [0.05, 0.25],
            [0.35, 0],
            [0.65, 0.15],
        ],
    ],
    // biome-ignore-end format: a drawing
};

export function write(text: string, x: number, y: number, height: number, colour: Colour): Shape {
    const shape = new Shape();
    [...text].forEach((letter, i) => {
        // A character without an entry, such as a space or a lower-case letter, draws nothing but
        // still takes up its cell.
        for (const line of letters[letter] ?? []) {
            // Cells are 0.92 heights apart: with x = 0 and height 0.5, the second one starts at x
            // = 0.46.
            const points = line.map(([a, b]): Point => [x + (i * 0.92 + a) * height, y + b * height]);
            shape.add(stroke(points, height * 0.13, colour));
        }
    });
    return shape;
}
