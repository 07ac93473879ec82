import { bar, box } from 'content/models/kit/box';
import { type Colour, tone } from 'content/models/kit/colour';
import { badge, disc } from 'content/models/kit/flat';
import { indoors, type Models } from 'content/models/kit/furniture';
import { type Clip, furnitureShade, type Model } from 'content/models/kit/model';
import { P } from 'content/models/kit/palette';
import { ball, cylinder, lathe, tube } from 'content/models/kit/round';
import { join, Shape } from 'content/models/kit/shape';
import type { Vec } from 'content/models/kit/vector';

/** A door leaf along +x, with its hinge at the origin. */
function leaf(colour: Colour): Shape {
    const panel = tone(colour, 0.87);
    const shape = join(
        box(0.94, 1.42, 0.08, 0.026, colour).move(0.48, 0.74, 0),
        box(0.62, 0.42, 0.02, 0.01, panel).move(0.48, 0.38, 0.045),
        box(0.62, 0.42, 0.02, 0.01, panel).move(0.48, 0.38, -0.045),
    );
    for (const side of [-1, 1]) {
        const porthole = join(
            lathe([0.2, 0, 0.2, 0.02, 0.16, 0.025], 16, P.white).turn(90, 0),
            disc(0.165, 16, '#CFF1FC').move(0, 0, 0.024),
        );
        shape.add(porthole.turn(0, side > 0 ? 0 : 180).move(0.48, 1.06, side * 0.037));
        shape.add(ball(0.038, 0.038, 0.038, 7, 5, P.sun).move(0.84, 0.72, side * 0.07));
    }
    return shape;
}

const frame = (): Shape =>
    join(
        ...[-0.56, 0.56].map((x) => box(0.13, 1.58, 0.3, 0.035, P.white).move(x, 0.79, 0)),
        box(1.38, 0.16, 0.36, 0.045, P.white).move(0, 1.62, 0),
    );

const swing = (name: string, parts: [part: string, angle: number][], seconds: number): Clip => ({
    name,
    tracks: parts.map(([part, angle]) => {
        const opening = name === 'open';
        const at = (share: number): Vec => [0, angle * (opening ? share : 1 - share), 0];
        const times = [0, seconds * 0.35, seconds * 0.75, seconds];
        return { part, path: 'rotation', times, values: [at(0), at(0.55), at(1.04), at(1)] };
    }),
});

/** A door that faces out of the room. At first, its leaf is open towards the inside, as it is by day. */
function classroomDoor(): Model {
    const parts: [string, number][] = [['leaf', 76]];
    return {
        parts: [
            { name: 'frame', shape: indoors(frame()), shading: furnitureShade, still: true },
            {
                name: 'leaf',
                shape: indoors(leaf(P.coral)),
                at: [-0.48, 0, 0],
                turn: [0, 76, 0],
                shading: { ...furnitureShade, strength: 0.5 },
            },
        ],
        clips: [swing('open', parts, 0.7), swing('close', parts, 0.7)],
    };
}

const GATE = 3;

/** One wing of the school gate: white bars that rise towards the middle. */
function wing(): Shape {
    const width = GATE / 2 - 0.04;
    const shape = new Shape();
    for (const y of [0.16, 0.62]) shape.add(bar(width, 0.075, 0.06, 0.018, P.white).move(width / 2, y, 0));
    const count = 7;
    for (let i = 0; i < count; i++) {
        const x = 0.08 + (i / (count - 1)) * (width - 0.16);
        const height = 0.78 + 0.22 * (i / (count - 1)) ** 1.5;
        shape.add(tube([x, 0.08, 0, x, height, 0], 0.032, 6, P.white, 1));
        shape.add(ball(0.05, 0.05, 0.05, 6, 4, P.sun).move(x, height + 0.05, 0));
    }
    return shape.add(badge(0.2, P.coral, 0.05).move(width * 0.62, 0.42, 0.05));
}

/** The two brick posts of the school gate, with lamps. */
function gatePosts(): Shape {
    const shape = new Shape();
    for (const side of [-1, 1]) {
        const post = join(
            box(0.46, 1.3, 0.46, 0.04, '#FF9E7A').move(0, 0.65, 0),
            box(0.52, 0.16, 0.52, 0.03, '#D9705A').move(0, 0.08, 0),
            box(0.6, 0.12, 0.6, 0.04, P.white).move(0, 1.34, 0),
            cylinder(0.08, 0.1, 0.02, 8, P.iron).move(0, 1.4, 0),
            ball(0.17, 0.18, 0.17, 12, 8, '#FFF3D0').move(0, 1.64, 0).shine(),
            ...[0.36, 0.62, 0.88].map((y) => box(0.48, 0.03, 0.48, 0.008, '#FFD3BC').move(0, y, 0)),
        );
        shape.add(post.move(side * (GATE / 2 + 0.2), 0, 0));
    }
    return shape;
}

function schoolGate(): Model {
    const parts: [string, number][] = [
        ['wing_west', 84],
        ['wing_east', -84],
    ];
    const half = GATE / 2;
    const shading = { ...furnitureShade, strength: 0.5 };
    return {
        parts: [
            { name: 'posts', shape: gatePosts(), shading: furnitureShade, still: true },
            { name: 'wing_west', shape: wing(), at: [-half, 0, 0], turn: [0, 84, 0], shading },
            { name: 'wing_east', shape: wing().scale(-1, 1, 1), at: [half, 0, 0], turn: [0, -84, 0], shading },
        ],
        clips: [swing('open', parts, 1.2), swing('close', parts, 1.2)],
    };
}

export const doors: Models = { cladoor: classroomDoor, gua01_gate: schoolGate };
