import { lamps } from 'content/campus/land';
import type { Colour } from 'content/models/kit/colour';
import { rgb } from 'content/models/kit/colour';
import type { Models } from 'content/models/kit/furniture';
import type { Model } from 'content/models/kit/model';
import { seeded } from 'content/models/kit/random';
import { Shape } from 'content/models/kit/shape';
import { TURN, type Vec } from 'content/models/kit/vector';
import type { Spot } from 'content/rooms/form';
import { LAWN } from './gardens';

const WARM: Vec = [1, 0.7, 0.3];
const fading: [reach: number, strength: number][] = [
    [0.25, 0.78],
    [0.5, 0.42],
    [0.75, 0.14],
    [1, 0],
];

type Place = (u: number, v: number) => Vec;

/** A disc whose opacity falls from `strength` in the middle to 0 at the edge. */
export function pool(place: Place, strength: number, colour: Colour = WARM, sides = 20): Shape {
    const shape = new Shape();
    const vertex = (u: number, v: number, opacity: number) => {
        const i = shape.vertex(place(u, v), [0, 1, 0], rgb(colour));
        shape.opacities[i] = opacity;
        return i;
    };
    const middle = vertex(0, 0, strength);
    const rings = fading.map(([reach, share]) =>
        Array.from({ length: sides }, (_, i) => {
            const a = (i / sides) * TURN;
            return vertex(Math.cos(a) * reach, Math.sin(a) * reach, strength * share);
        }),
    );
    rings[0].forEach((corner, i) => {
        shape.triangle(middle, corner, rings[0][(i + 1) % sides]);
    });
    return shape.sheet(rings, true);
}

/** Four pools of light in a unit square north-west of the origin. The light's prefab scales it to the floor. */
function roomGlow(strength: number, colour?: Colour): Model {
    const shape = new Shape();
    for (const [x, z] of [
        [0.3, 0.28],
        [0.3, 0.72],
        [0.72, 0.28],
        [0.72, 0.72],
    ]) {
        // Keeps the light inside the outer walls.
        const inside = (value: number) => Math.min(-0.02, Math.max(-0.98, value));
        shape.add(pool((u, v) => [inside(x - 1 + u * 0.42), 0.018, inside(z - 1 + v * 0.36)], strength, colour));
    }
    return { parts: [{ name: 'glow', shape, material: 'GLOW', ownMaterial: true }] };
}

/**
 * Light on the ground in front of a door or a low window. `from` and `to` are the ends of the opening; the last
 * parameter is the direction outwards.
 */
export function spill(from: Spot, to: Spot, [outX, outZ]: Spot): Shape {
    const shape = new Shape();
    const length = Math.hypot(to[0] - from[0], to[1] - from[1]);
    const [ax, az] = [(to[0] - from[0]) / length, (to[1] - from[1]) / length];
    const rows = [
        [0, 1],
        [0.35, 0.6],
        [0.8, 0.22],
        [1.5, 0],
    ].map(([far, share]) => {
        const wide = far * 0.38;
        const edges: [along: number, light: number][] = [
            [-wide - 0.16, 0],
            [wide * 0.2 + 0.06, 1],
            [length - wide * 0.2 - 0.06, 1],
            [length + wide + 0.16, 0],
        ];
        return edges.map(([at, light]) => {
            const place: Vec = [from[0] + ax * at + outX * far, 0.02, from[1] + az * at + outZ * far];
            const i = shape.vertex(place, [0, 1, 0], WARM);
            shape.opacities[i] = 0.75 * share * light;
            return i;
        });
    });
    return shape.sheet(rows);
}

/** A disc that faces the camera, which has a yaw of 125° and a pitch of 45°. */
const towardsCamera =
    ([x, y, z]: Vec, radius: number): Place =>
    (u, v) => {
        const [sin, cos] = [Math.sin((125 * Math.PI) / 180), Math.cos((125 * Math.PI) / 180)];
        const [a, b] = [u * radius, v * radius * Math.SQRT1_2];
        return [x + cos * a + sin * b, y + b, z - sin * a + cos * b];
    };

/** Fireflies near every third lamp. */
function fireflies(): Shape {
    const random = seeded(12);
    const shape = new Shape();
    lamps.forEach(([x, z], i) => {
        for (let k = 0; k < (i % 3 ? 0 : 5); k++) {
            const place: Vec = [x + (random() - 0.5) * 7, 0.4 + random(), z + (random() - 0.5) * 7];
            shape.add(pool(towardsCamera(place, 0.11), 0.95, [0.85, 1, 0.45], 6));
        }
    });
    return shape;
}

/** Glow of all street lamps, and the fireflies, in world coordinates. They are one mesh, since they fade together. */
function lampGlow(): Model {
    const shape = new Shape();
    for (const [x, z] of lamps) {
        shape.add(
            pool((u, v) => [x + u * 2.4, LAWN + 0.07, z + v * 2.4], 0.6, [1, 0.55, 0.05], 14),
            pool(towardsCamera([x - 0.6, 2.6, z + 0.42], 1), 0.62, [1, 0.8, 0.5], 14),
        );
    }
    return { parts: [{ name: 'glow', shape: shape.add(fireflies()), material: 'GLOW', ownMaterial: true }] };
}

/** The contact shadow of a person, shifted away from the sun. */
function personShadow(): Model {
    const shape = pool((u, v) => [0.01 + u * 0.4, 0.012, -0.16 + v * 0.56], 0.5, [0.2, 0.1, 0.22]);
    return { parts: [{ name: 'mesh_roleshadow', shape, material: 'PAD' }] };
}

export const glows: Models = {
    m_light01: () => roomGlow(0.26),
    m_light02: () => roomGlow(0.15),
    m_light03: () => roomGlow(0.24),
    m_light04: () => roomGlow(0.2, [0.95, 0.62, 0.42]),
    m_light05: () => roomGlow(0.24),
    m_light06: () => roomGlow(0.16),
    m_light07: lampGlow,
    npc_shadow: personShadow,
};
