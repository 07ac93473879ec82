/*
 * Builds the playground toys and the sports field out of simple solids. A toy function takes a
 * level, reads its three colours from paints, collects tubes, balls and boxes in one shape and
 * passes it to toy, which puts the pads beside it as further parts. Higher levels mostly add
 * pieces to the same frame, so the place where the student sits stays put. The field is made
 * separately from the room's outline, because its size depends on the room, and is therefore not
 * in the exported table of toys.
 */
import { box, cushion } from 'content/models/kit/box';
import type { Colour } from 'content/models/kit/colour';
import { badge, slab } from 'content/models/kit/flat';
import type { Level, Models } from 'content/models/kit/furniture';
import { levels } from 'content/models/kit/furniture';
import { furnitureShade, type Model, type Part } from 'content/models/kit/model';
import { padBelow, roundPad } from 'content/models/kit/pad';
import { P } from 'content/models/kit/palette';
import { ball, tube } from 'content/models/kit/round';
import { join, Shape } from 'content/models/kit/shape';
import type { Vec } from 'content/models/kit/vector';
import type { RoomPlan } from 'content/rooms/form';

// The animations move a student about 0.7 back from the toy's node, so each toy has its seat there.

const paints: Record<Level, [post: Colour, bar: Colour, seat: Colour]> = {
    1: [P.cobalt, P.white, P.sun],
    2: [P.coral, P.sun, P.mint],
    3: [P.violet, P.sun, P.pink],
};

const toy = (shape: Shape, ...pads: Part[]): Model => ({
    parts: [{ name: 'body', shape, shading: furnitureShade, still: true }, ...pads],
});

/**
 * The knob's centre is 0.05 above the end of the tube and its radius is 1.3 times the post's. At
 * the default 0.07 that is 0.091, so it reaches about 0.04 down over the end and hides the cut.
 */
const post = (x: number, z: number, height: number, colour: Colour, radius = 0.07) =>
    join(
        tube([x, 0, z, x, height, z], radius, 8, colour, 1),
        ball(radius * 1.3, radius * 1.3, radius * 1.3, 8, 5, P.white).move(x, height + 0.05, z),
    );

/** A horizontal bar, low enough to sit on. */
function highBar(level: Level) {
    const [frame, rod, seat] = paints[level];
    const z = -0.7;
    const shape = join(
        post(-0.62, z, 1.08, frame),
        post(0.62, z, 1.08, frame),
        tube([-0.62, 0.85, z, 0.62, 0.85, z], 0.05, 7, rod),
    );
    if (level > 1) shape.add(cushion(1.5, 0.09, 1.3, 0.04, 1, seat).move(0, 0.045, z));
    if (level === 3) {
        for (const x of [-0.62, 0.62]) shape.add(badge(0.15, P.sun, 0.06).move(x, 1.32, z));
        // A second bar at about half the height of the one for sitting, which is at 0.85.
        shape.add(tube([-0.62, 0.45, z, 0.62, 0.45, z], 0.035, 7, P.white));
    }
    return toy(shape, padBelow(1.3, 0.5, 0, z));
}

function swing(level: Level) {
    const [frame, beam, seat] = paints[level];
    const z = -0.7;
    const top = 2.1;
    const shape = join(tube([-0.62, top, z, 0.62, top, z], 0.06, 7, beam, 1));
    // Two legs on either side start 0.46 in front of and behind the seat line and meet at the end
    // of the beam, giving an A shape.
    for (const side of [-0.58, 0.58])
        for (const lean of [-0.46, 0.46]) shape.add(tube([side, 0, z + lean, side, top, z], 0.055, 6, frame, 1));
    for (const x of [-0.3, 0.3]) shape.add(tube([x, 0.5, z, x, top, z], 0.02, 4, level === 3 ? P.sun : P.iron));
    // The board and the cushion have the same top: 0.5 + 0.03 and 0.47 + 0.06 both give 0.53. Keep
    // that sum when changing a thickness, or the student will float or sink at some levels.
    shape.add(
        level === 1
            ? box(0.7, 0.06, 0.3, 0.02, seat).move(0, 0.5, z)
            : cushion(0.7, 0.12, 0.36, 0.05, 2, seat).move(0, 0.47, z),
    );
    if (level > 1) shape.add(cushion(0.64, 0.24, 0.08, 0.035, 1, seat).move(0, 0.68, z - 0.24));
    if (level === 3)
        for (let i = 0; i < 5; i++)
            shape.add(
                ball(0.08, 0.07, 0.08, 7, 5, [P.pink, P.white, P.sun][i % 3]).move(-0.4 + i * 0.2, top + 0.05, z),
            );
    return toy(shape, padBelow(1, 0.8, 0, z));
}

/** A slide, steep at first and flat at the end. */
function slide(level: Level) {
    const [frame, rail, chute] = paints[level];
    const shape = new Shape();
    const height = 1.18;
    // The chute runs along z from edge, at the platform, to end, in front of the node. Steepness
    // is the exponent of the height curve: 1 would give a straight ramp, larger values drop
    // sooner.
    const [edge, end, steepness] = [-1.42, 0.75, 2.75];
    const rows = Array.from({ length: 12 }, (_, i) => {
        const t = i / 11;
        // The height falls from 1.18 at t = 0 to 0.12 at t = 1. Row 5 is not yet halfway along, at
        // z of about -0.43, but is already down to about 0.32.
        const [y, z] = [(height - 0.12) * (1 - t) ** steepness + 0.12, edge + t * (end - edge)];
        // The six points across form the profile of the chute. The second and fifth are lifted by
        // 0.17 as side ridges, and the inner two take the chute colour, so the floor between them
        // stands out from the rails.
        return [-0.4, -0.34, -0.27, 0.27, 0.34, 0.4].map((x, k) =>
            shape.vertex([x, y + (k === 1 || k === 4 ? 0.17 : 0), z], [0, 1, 0], k === 2 || k === 3 ? chute : rail),
        );
    });
    // This must come before the other pieces are added, while the shape holds nothing but the
    // chute. The sheet has no thickness, so it needs both sides to be seen from below too.
    shape.sheet(rows).smoothNormals(60).bothSides();
    const [front, back] = [edge - 0.03, edge - 0.6];
    const middle = (front + back) / 2;
    // The box is 0.66 deep though the posts are 0.57 apart. Its front edge at z = -1.405 thus
    // overlaps the top of the chute at -1.42 and leaves no gap.
    shape.add(box(0.86, 0.1, 0.66, 0.03, chute).move(0, height - 0.03, middle));
    for (const x of [-0.4, 0.4]) {
        for (const z of [back, front]) shape.add(post(x, z, 1.8, frame, 0.055));
        shape.add(tube([x, 1.6, back, x, 1.6, front], 0.035, 6, rail));
    }
    // Ladder rungs at 0.25, 0.51, 0.77 and 1.03, just behind the rear posts and below the
    // platform.
    for (let i = 0; i < 4; i++)
        shape.add(tube([-0.38, 0.25 + i * 0.26, back - 0.02, 0.38, 0.25 + i * 0.26, back - 0.02], 0.03, 5, rail));
    // Two roof panels tilted in opposite directions. Half a panel covers about 0.27 across at 38
    // degrees, slightly more than the offset of 0.25, so they cross at the ridge, near a height of
    // 2.25. The ball of level 3 sits there.
    if (level > 1)
        for (const side of [-1, 1])
            shape.add(
                box(0.68, 0.07, 0.86, 0.024, side > 0 ? rail : P.white)
                    .turn(0, 0, side * -38)
                    .move(side * 0.25, 2.04, middle),
            );
    if (level === 3) shape.add(ball(0.12, 0.12, 0.12, 9, 6, P.sun).move(0, 2.32, middle));
    return toy(shape, padBelow(0.86, 0.7, 0, middle));
}

/** Rings of bars, from the ground up to the top. The student sits on the second one. */
const rings: [radius: number, height: number][] = [
    [0.92, 0.03],
    [0.76, 0.48],
    [0.44, 0.86],
    [0, 0.98],
];

function dome(level: Level) {
    const [frame, rod, fill] = paints[level];
    const shape = new Shape();
    const z = -1.42;
    // Gives the joint number i of a ring. Seven steps make a full turn, so i = 7 lands on i = 0
    // and callers can ask for i + 1 without wrapping. The last ring has radius 0, which puts all
    // its joints on one point at the top.
    const at = (ring: number, i: number): Vec => {
        const [radius, height] = rings[ring];
        // A bar of the second ring faces the front.
        const a = ((i + ring / 2 - 0.25) / 7) * Math.PI * 2;
        // For ring 1, joints 1 and 2 lie at about 64 and 116 degrees, evenly around the +z
        // direction. The bar between them is at z = -1.42 + 0.76 * cos(25.7°), about -0.735, which
        // is where the student sits.
        return [Math.cos(a) * radius, height, Math.sin(a) * radius + z];
    };
    for (let ring = 0; ring < 3; ring++) {
        for (let i = 0; i < 7; i++) {
            shape.add(tube([at(ring, i), at(ring, i + 1)], ring === 1 ? 0.045 : 0.035, 5, ring % 2 ? rod : frame, 1));
            // The next ring is turned by half a step, so these bars slant instead of rising
            // straight.
            shape.add(tube([at(ring, i), at(ring + 1, i)], 0.035, 5, frame));
            // Panels fill alternate gaps: 1, 3 and 5 in the lowest ring, 0, 2, 4 and 6 in the
            // second. Gap 1 of the second ring, above the bar for sitting, stays open.
            if (level > 1 && ring < 2 && (i + ring) % 2) {
                const panel = new Shape();
                // The normals point away from the middle of the dome's floor, hence the
                // subtraction of z. A shape of its own keeps the smoothing and the doubled sides
                // away from the bars.
                const corners = [at(ring, i), at(ring, i + 1), at(ring + 1, i)].map((p) =>
                    panel.vertex(p, [p[0], p[1], p[2] - z], i % 4 ? fill : P.sun),
                );
                panel.triangle(corners[0], corners[1], corners[2]);
                shape.add(panel.smoothNormals().bothSides());
            }
        }
    }
    if (level === 3) shape.add(ball(0.16, 0.16, 0.16, 10, 7, P.sun).move(0, 1.06, z));
    return toy(shape, roundPad(1.7, 1.7, 0, z));
}

/** A bear for the other end of the seesaw, which only one student uses at a time. */
function bear(): Shape {
    // The bear is built around the origin and faces +z, so the caller can place it on the beam.
    const [fur, light] = [P.woodDark, P.woodLight];
    const shape = join(
        ball(0.17, 0.2, 0.15, 9, 6, fur).move(0, 0.18, 0),
        ball(0.1, 0.12, 0.04, 8, 5, light).move(0, 0.17, 0.13),
        ball(0.2, 0.18, 0.18, 10, 7, fur).move(0, 0.5, 0.01),
        ball(0.085, 0.065, 0.06, 8, 5, light).move(0, 0.46, 0.17),
        ball(0.03, 0.025, 0.02, 6, 4, P.ink).move(0, 0.49, 0.225),
    );
    for (const side of [-1, 1])
        shape.add(
            ball(0.07, 0.07, 0.045, 8, 5, fur).move(side * 0.15, 0.65, 0),
            ball(0.025, 0.03, 0.02, 6, 4, P.ink).move(side * 0.08, 0.54, 0.165),
            tube([side * 0.14, 0.27, 0.03, side * 0.2, 0.2, 0.17], 0.055, 6, fur),
            tube([side * 0.09, 0.07, 0.06, side * 0.14, 0.07, 0.26], 0.065, 6, fur),
        );
    return shape;
}

function seesaw(level: Level) {
    const [frame, plank, seat] = paints[level];
    const reach = 0.76;
    // The beam and all it carries are built around its own centre, because it is tilted about that
    // point later. It ends 0.2 beyond the middle of the seats.
    const beam = box(0.26, 0.09, 2 * reach + 0.4, 0.03, plank);
    for (const side of [-1, 1]) {
        beam.add(
            cushion(0.4, 0.1, 0.34, 0.045, 1, seat).move(0, 0.04, side * reach),
            tube(
                [
                    [-0.13, 0.04, side * (reach - 0.28)],
                    [-0.13, 0.24, side * (reach - 0.28)],
                    [0.13, 0.24, side * (reach - 0.28)],
                    [0.13, 0.04, side * (reach - 0.28)],
                ],
                0.026,
                5,
                frame,
            ),
        );
        if (level === 3) beam.add(badge(0.16, P.sun, 0.06).move(0, 0.02, side * (reach + 0.2)));
    }
    // Added before the beam is turned, so that the bear tilts along with its seat.
    beam.add(bear().move(0, 0.1, -reach));
    // Puts the front seat at z = -0.7 and the bear's at -2.22.
    const middle = -0.7 - reach;
    // Turn first, then move; the other order would swing the beam around the node. The block below
    // ends at 0.36, slightly inside the beam.
    return toy(
        join(beam.turn(-6, 0, 0).move(0, 0.37, middle), box(0.34, 0.36, 0.3, 0.05, frame).move(0, 0.18, middle)),
        padBelow(0.4, 1.7, 0, middle),
    );
}

/** A flat band along the inner side of a rectangle with round corners. */
function track(
    west: number,
    north: number,
    east: number,
    south: number,
    radius: number,
    width: number,
    colour: Colour,
    height: number,
): Shape {
    const shape = new Shape();
    // The centres of the corner arcs, with the quarter turn at which the arc begins. Their order
    // follows the angle, so the straight sides appear by themselves where one arc's last row meets
    // the next one's first.
    const corners: [number, number, number][] = [
        [east - radius, south - radius, 0],
        [west + radius, south - radius, 1],
        [west + radius, north + radius, 2],
        [east - radius, north + radius, 3],
    ];
    const ring = corners.flatMap(([x, z, quarter]) =>
        Array.from({ length: 11 }, (_, i) => {
            const a = ((quarter + i / 10) * Math.PI) / 2;
            // One point on the outer edge and one on the inner. The width must stay below the
            // radius, or the inner arc would collapse or turn inside out.
            return [0, width].map((inset) =>
                shape.vertex(
                    [x + Math.cos(a) * (radius - inset), height, z + Math.sin(a) * (radius - inset)],
                    [0, 1, 0],
                    colour,
                ),
            );
        }),
    );
    // Repeating the first row closes the loop.
    return shape.sheet([...ring, ring[0]]).shade(0);
}

/** Football field inside a running track, with an area for the toys to the north of the track. */
export function pitch({ outline: [west, north, east, south] }: RoomPlan): Model {
    const [a, b, c, d] = [west + 0.4, north + 4, east - 0.4, south - 0.4];
    const shape = new Shape();
    // Mown stripes.
    const [left, top, right, bottom] = [west + 4.2, north + 7, east - 4.2, south - 3.4];
    for (let i = 0; i < 6; i++) {
        const step = (right - left) / 6;
        shape.add(slab(left + i * step, top, left + (i + 1) * step, bottom, -0.045, i % 2 ? '#B5E274' : '#A2D665'));
    }
    // The flat layers lie at slightly different heights, grass -0.045, sand -0.04, track -0.035
    // and lines -0.025, because surfaces in the same plane would flicker through each other.
    shape.add(track(a, b, c, d, 5.5, 2.4, '#FF9E7A', -0.035));
    // The radius shrinks by the same k as the rectangle, which keeps the corner centres in place
    // and the lanes evenly spaced in the bends.
    for (const k of [0, 0.8, 1.6, 2.34]) shape.add(track(a + k, b + k, c - k, d - k, 5.5 - k, 0.07, P.white, -0.025));

    const line = (x0: number, z0: number, x1: number, z1: number) => shape.add(slab(x0, z0, x1, z1, -0.025, P.white));
    const [x0, z0, x1, z1] = [west + 4.6, north + 7.4, east - 4.6, south - 3.8];
    const [middle, centre] = [(x0 + x1) / 2, (z0 + z1) / 2];
    line(x0, z0, x1, z0 + 0.08);
    line(x0, z1, x1, z1 + 0.08);
    line(x0, z0, x0 + 0.08, z1);
    line(x1, z0, x1 + 0.08, z1);
    line(middle, z0, middle + 0.08, z1);
    // A radius of half the side leaves no straight parts, so the track becomes a circle.
    shape.add(track(middle - 1.2, centre - 1.2, middle + 1.2, centre + 1.2, 1.2, 0.07, P.white, -0.025));
    // Done before the goals are added, so it affects the flat ground alone. The sand comes later
    // and needs its own call.
    shape.shade(0);

    // The second number leads away from the field, so the stays of the goal reach the ground
    // behind it.
    for (const [x, behind] of [
        [x0, -0.7],
        [x1, 0.7],
    ]) {
        shape.add(
            tube([x, 0, centre - 1, x, 1.1, centre - 1, x, 1.1, centre + 1, x, 0, centre + 1], 0.06, 6, P.white, 1),
            tube(
                [
                    [x, 1.1, centre - 1],
                    [x + behind, 0, centre - 1],
                    [x + behind, 0, centre + 1],
                    [x, 1.1, centre + 1],
                ],
                0.03,
                5,
                P.white,
            ),
        );
    }
    // Soft ground below the toys.
    shape.add(slab(west + 0.6, north + 0.1, east - 0.6, north + 3.3, -0.04, P.sand).shade(0));
    return { parts: [{ name: 'field', shape, shading: furnitureShade, still: true }] };
}

export const playground: Models = {
    ...levels('cou01_horibar', highBar),
    ...levels('cou01_swing', swing),
    ...levels('cou01_slide', slide),
    ...levels('cou01_dome', dome),
    ...levels('cou01_seesaw', seesaw),
};
