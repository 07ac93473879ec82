/*
 * Draws a pond that fills a box: water, a sandy shore, three ducks and some lily pads. Water and
 * shore are strips between closed rings that share one wavy outline, and everything else is placed
 * in relation to the middle of the box.
 */
import type { Colour } from 'content/models/kit/colour';
import { P } from 'content/models/kit/palette';
import { ball, lathe } from 'content/models/kit/round';
import { join, Shape } from 'content/models/kit/shape';
import { TURN } from 'content/models/kit/vector';
import type { Box } from 'content/rooms/form';

export function pond([west, north, east, south]: Box): Shape {
    const shape = new Shape();
    const [x, z, a, b] = [(west + east) / 2, (north + south) / 2, (east - west) / 2, (south - north) / 2];
    // The last of the 41 points repeats the position of the first, which closes the ring without a
    // wrapping sheet.
    const ring = (share: number, height: number, colour: Colour) =>
        Array.from({ length: 41 }, (_, i) => {
            const t = (i / 40) * TURN;
            // Three waves fit into one turn, so the ends meet. The radius varies by 9%, so the
            // shore can reach slightly beyond the box.
            const r = share * (1 + 0.09 * Math.sin(t * 3 + 1));
            return shape.vertex([x + Math.cos(t) * a * r, height, z + Math.sin(t) * b * r], [0, 1, 0], colour);
        });
    shape.sheet([ring(0.02, -0.025, '#6CC8EF'), ring(0.6, -0.025, '#84D4F4'), ring(0.92, -0.025, '#B5E8FB')]);
    // The ring at 0.92 is made again with its own vertices, so that water and sand meet at a sharp
    // edge instead of blending.
    shape.sheet([ring(0.92, -0.02, '#FFF3DF'), ring(1, -0.02, '#F6E4C2')]);
    for (const [dx, dz, turn] of [
        [-1.6, 0.8, 20],
        [0.4, -0.7, 140],
        [1.2, 0.9, 70],
    ]) {
        // The offsets don't scale with the box, so a much smaller pond would leave the ducks on
        // land.
        shape.add(
            duck()
                .turn(0, turn)
                .move(x + dx, -0.03, z + dz),
        );
    }
    for (let i = 0; i < 9; i++) {
        const t = i * 0.9 + 2;
        shape.add(
            lathe([0.24, 0, 0.22, 0.015, 0, 0.012], 9, i % 2 ? P.leaf : '#8ED35A').move(
                x + Math.cos(t) * a * 0.72,
                -0.02,
                z + Math.sin(t) * b * 0.7,
            ),
        );
        // Pads 0, 3 and 6 carry a blossom, placed at the same angle as the pad.
        if (i % 3 === 0)
            shape.add(
                ball(0.1, 0.08, 0.1, 7, 4, P.pink).move(x + Math.cos(t) * a * 0.72, 0.04, z + Math.sin(t) * b * 0.7),
            );
    }
    return shape;
}

/**
 * Looks towards positive z before it is turned. As a `const`, it exists only once this module has
 * loaded, so `pond` can't be called earlier.
 */
const duck = (): Shape =>
    join(
        ball(0.2, 0.15, 0.28, 10, 7, P.white).move(0, 0.1, 0),
        ball(0.12, 0.12, 0.12, 9, 7, P.white).move(0, 0.32, 0.2),
        ball(0.07, 0.03, 0.07, 6, 4, P.sunDark).move(0, 0.3, 0.33),
        ...[-1, 1].map((side) => ball(0.016, 0.022, 0.012, 5, 3, P.ink).move(side * 0.07, 0.35, 0.29)),
    );
