import type { Part } from './model';
import { Shape } from './shape';
import { TURN, type Vec } from './vector';

const PLUM: Vec = [0.25, 0.12, 0.2];
/** Margin of a pad around the thing that stands on it. */
const EDGE = 0.2;
const CORNERS = 8;

/** A contact shadow, about one unit wide and deep: dark in the middle, transparent at the rim. */
function unitPad(round: boolean, strength: number): Shape {
    const shape = new Shape();
    const vertex = (x: number, z: number, opacity: number) => {
        const i = shape.vertex([x, 0, z], [0, 1, 0], PLUM);
        shape.opacities[i] = opacity;
        return i;
    };
    const core = round ? 0 : 0.26;
    const ring = (reach: number, opacity: number) =>
        Array.from({ length: CORNERS }, (_, i) => {
            const a = ((i + 0.5) / CORNERS) * TURN;
            const [x, z] = [Math.cos(a), Math.sin(a)];
            const square = core / Math.max(Math.abs(x), Math.abs(z));
            return vertex(x * (square + reach), z * (square + reach), opacity);
        });
    const base = round ? 0.3 : 0.06;
    const rim = round ? 0.5 : 0.24;
    const middle = vertex(0, 0, strength);
    const rings = [ring(base, strength), ring(base + (rim - base) * 0.4, strength * 0.45), ring(rim, 0)];
    rings[0].forEach((corner, i) => {
        shape.triangle(middle, corner, rings[0][(i + 1) % CORNERS]);
    });
    return shape.sheet(rings, true);
}

const pads = {
    pad: unitPad(false, 0.3),
    pad_round: unitPad(true, 0.3),
};

/** The contact shadow ("pad") below a thing. Pads of the same kind are instances of one mesh. */
export const padBelow = (width: number, depth: number, x = 0, z = 0, kind: keyof typeof pads = 'pad'): Part => ({
    name: kind,
    instanceID: kind,
    shape: pads[kind],
    material: 'PAD',
    at: [x, 0.006, z],
    scale: [width + 2 * EDGE, 1, depth + 2 * EDGE],
});

export const roundPad = (width: number, depth = width, x = 0, z = 0): Part => padBelow(width, depth, x, z, 'pad_round');
