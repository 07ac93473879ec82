import { type Colour, tone } from 'content/models/kit/colour';
import { fan, heart } from 'content/models/kit/flat';
import { P } from 'content/models/kit/palette';
import { seeded } from 'content/models/kit/random';
import { ball, lathe, tube } from 'content/models/kit/round';
import { join, Shape } from 'content/models/kit/shape';
import { TURN, type Vec } from 'content/models/kit/vector';

/** The school flag above a round bed of flowers, in the middle of the plaza. */
export function flag(x: number, z: number, radius: number): Shape {
    const isSoil = (p: Vec) => Math.hypot(p[0], p[2]) < radius - 0.18;
    const bed = lathe(
        [
            [radius + 0.03, 0],
            [radius, 0.3],
            [radius - 0.1, 0.34],
            [radius - 0.16, 0.3],
            [radius - 0.19, 0.3],
            [0, 0.3],
        ],
        28,
        (p) => (isSoil(p) ? P.soil : P.white),
    );
    const random = seeded(4);
    const colours = [P.coral, P.sun, P.pink, P.white, P.violet];
    for (let i = 0; i < 58; i++) {
        const [a, r] = [random() * TURN, 0.28 + Math.sqrt(random()) * (radius - 0.6)];
        const at = (y: number): Vec => [Math.cos(a) * r, y, Math.sin(a) * r];
        bed.add(
            ball(0.1, 0.1, 0.1, 5, 3, P.leaf).move(...at(0.36)),
            ball(0.09, 0.065, 0.09, 6, 4, colours[i % 5]).move(...at(0.47)),
        );
    }
    bed.add(tube([0, 0.3, 0, 0, 4.6, 0], 0.055, 7, P.white), ball(0.12, 0.12, 0.12, 9, 6, P.sun).move(0, 4.68, 0));
    // The cloth flies to the right of the screen. It shows the school's heart on blue.
    const cloth = new Shape();
    const [length, height] = [1.7, 1.08];
    const at = (u: number, v: number): Vec => {
        const wave = Math.sin(u * 8) * (0.3 + u * 0.7);
        const reach = u * length;
        return [0.07 * wave - reach * 0.574, 4.5 - v * height - 0.05 * wave, 0.04 * wave - reach * 0.819];
    };
    const band = (from: number, to: number, colour: Colour) =>
        cloth.sheet(
            Array.from({ length: 11 }, (_, i) =>
                [from, to].map((v) => {
                    const light = 0.94 + 0.1 * Math.cos(i * 0.8);
                    return cloth.vertex(at(i / 10, v), [-0.7, 0.3, 0.6], tone(colour, light));
                }),
            ),
        );
    band(0, 0.84, P.cobalt);
    band(0.84, 1, P.sun);
    const emblem = fan(heart(0.62), P.white)
        .turn(0, -55)
        .move(...at(0.5, 0.42))
        .move(-0.06, 0, 0.05);
    return join(bed, cloth.bothSides(0.95).add(emblem).shade(0.3)).move(x, 0, z);
}
