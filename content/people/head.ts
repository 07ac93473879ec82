import { blend, type Colour, type Paint, tone } from 'content/models/kit/colour';
import { pointsOf } from 'content/models/kit/flat';
import { join, Shape } from 'content/models/kit/shape';
import { add, cross, rotate, smooth, sub, TURN, times, unit, type Vec } from 'content/models/kit/vector';
import { C } from './colours';
import { ball, sides } from './round';

/** Radii of the head, the same for all characters. The head is 45 % of a student's height. */
const SIZE = { x: 0.385, y: 0.335, z: 0.365 };
/** Mean radius of the head: converts lengths on its surface to angles in radians. */
const REACH = 0.36;

/** Creates a shape twice: for the left side (-1) and for the right side (1). */
export const both = (make: (side: -1 | 1) => Shape): Shape => join(make(-1), make(1));

/** The point of the head's surface in a direction. Cheeks are wider than the brow. */
export function skull([x, y, z]: Vec, out = 1): Vec {
    const wide = 1 + 0.045 * smooth(0.25, -0.55, y) - 0.05 * smooth(-0.55, -1, y);
    return [x * SIZE.x * wide * out, y * SIZE.y * out * (y < 0 ? 0.93 : 1), z * SIZE.z * wide * out];
}

/** Returns a direction from two angles in degrees, to the side and up. Both are 0 straight ahead. */
export const towards = (side: number, up: number): Vec => rotate([0, 0, 1], -up, side, 0);

/** Returns a direction from two angles in radians: `round` the head, 0 at the face, and `down` from the crown. */
export const fromCrown = (round: number, down: number): Vec => [
    Math.sin(down) * Math.sin(round),
    Math.cos(down),
    Math.sin(down) * Math.cos(round),
];

interface Spot {
    at: [side: number, up: number];
    size: [width: number, height: number];
    lift: number;
    corners: number;
    /** Relative distance of the rim from the middle by angle; 1 everywhere makes an oval. */
    rim?: (angle: number) => number;
}

/** A flat shape that lies on the head, by default an oval. */
export function spot({ at: [side, up], size, lift, corners, rim = () => 1 }: Spot, paint: Paint): Shape {
    const shape = new Shape();
    const middle = towards(side, up);
    const right = unit(cross([0, 1, 0], middle));
    const above = cross(middle, right);
    const normal = unit([middle[0], middle[1] * 0.9, middle[2]]);
    const place = (x: number, y: number) => {
        const direction = unit(add(add(middle, times(right, x / REACH)), times(above, y / REACH)));
        return shape.vertex(skull(direction, 1 + lift / REACH), normal, paint);
    };
    const centre = place(0, 0);
    const count = sides(corners);
    const edge = Array.from({ length: count }, (_, i) => {
        const angle = (i / count) * TURN;
        const out = rim(angle) / 2;
        return place(Math.cos(angle) * size[0] * out, Math.sin(angle) * size[1] * out);
    });
    edge.forEach((corner, i) => {
        shape.triangle(centre, corner, edge[(i + 1) % count]);
    });
    return shape.shade(0);
}

/** A thin curved line on the head with narrow ends, through places in degrees: to the side, up, to the side, up ... */
export function line(places: number[], width: number, paint: Paint, lift = 0.008): Shape {
    const shape = new Shape();
    const path = pointsOf(places).map(([side, up]) => towards(side, up));
    const last = path.length - 1;
    const rows = path.map((direction, i) => {
        const along = unit(sub(path[Math.min(i + 1, last)], path[Math.max(i - 1, 0)]));
        const across = unit(cross(direction, along));
        const half = (width * (i === 0 || i === last ? 0.45 : 1)) / 2 / REACH;
        return [half, -half].map((side) =>
            shape.vertex(skull(unit(add(direction, times(across, side))), 1 + lift / REACH), direction, paint),
        );
    });
    return shape.sheet(rows).shade(0);
}

/** The bare head with its ears. */
export function bareHead(skin: Colour): Shape {
    const blush = blend(skin, C.blush, 0.5);
    const head = ball(1, 1, 1, 14, 8, skin).warp((p) => skull(unit(p)));
    head.paint((p, _n, colour) => blend(colour, blush, smooth(-0.1, -0.33, p[1]) * 0.35));
    const ears = both((side) => ball(0.045, 0.07, 0.06, 6, 3, tone(skin, 0.97)).move(side * 0.395, -0.035, -0.01));
    return join(head.shade(0.42), ears);
}

/** Round glasses that stand a little off the face. */
export function glasses(colour: Colour): Shape {
    const frame = (side: number) => {
        const shape = new Shape();
        const [inner, outer] = [12.4, 15.6].map((radius) =>
            Array.from({ length: sides(14) }, (_, i) => {
                const angle = (i / sides(14)) * TURN;
                const direction = towards(side * 23 + Math.cos(angle) * radius, -2 + Math.sin(angle) * radius);
                return shape.vertex(skull(direction, 1.07), direction, colour);
            }),
        );
        return shape.sheet([inner, outer], true);
    };
    const bridge = line([-9.5, 1, 0, 3, 9.5, 1], 0.022, colour, 0.028);
    const temples = both((side) => line([side * 37, 1, side * 55, 2, side * 70, 1], 0.022, colour, 0.026));
    return join(both(frame), bridge, temples).shade(0);
}

export const sunglasses = (colour: Colour): Shape => {
    const lens = { size: [0.2, 0.17] as [number, number], lift: 0.03, corners: 14 };
    return join(
        both((side) => spot({ ...lens, at: [side * 23, -1] }, colour)),
        line([-10, 3, 0, 4.5, 10, 3], 0.03, colour, 0.03),
        both((side) => line([side * 37, 1, side * 55, 2, side * 70, 1], 0.024, colour, 0.026)),
    );
};
