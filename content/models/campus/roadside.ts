/*
 * Builds the school bus, the bus shelter and the kiosk from rounded boxes, lathes and tubes. Each
 * takes its size from the caller and fits the number of its windows, posts or stripes to the
 * width, while many details keep a fixed size. Details sit mainly on the sides that are meant to
 * be seen, so the shapes can't be turned freely.
 */
import { bar, box, cushion, pillow } from 'content/models/kit/box';
import { type Colour, tone } from 'content/models/kit/colour';
import { badge } from 'content/models/kit/flat';
import { P } from 'content/models/kit/palette';
import { ball, cylinder, lathe, tube } from 'content/models/kit/round';
import { join, Lit, type Shape } from 'content/models/kit/shape';

// Objects on and beside the road. The origin is the middle of their base.

const wheel = (): Shape =>
    join(
        lathe([0.46, -0.14, 0.46, 0.1, 0.42, 0.15, 0.3, 0.15, 0.27, 0.1], 16, P.ink),
        lathe([0.27, 0.1, 0.22, 0.13, 0, 0.13], 12, P.steel),
    ).turn(90, 0);

/**
 * The front points west. Side windows, wheels and badge exist only on the south side.
 */
export function bus(width: number, depth: number, height: number): Shape {
    const south = depth / 2;
    // The lower body ends at about 1.55 and the upper one starts at 1.4, so they overlap without a
    // seam. `height` must therefore be well above 1.4: a height of 3 gives an upper part of 1.6.
    const shape = join(
        cushion(width, 1.15, depth, 0.22, 2, P.sun).move(0, 0.98, 0),
        cushion(width - 0.16, height - 1.4, depth - 0.12, 0.26, 2, P.sun).move(0, (height + 1.4) / 2, 0),
        bar(width - 0.5, 0.12, depth - 0.5, 0.05, '#FFF0C4').move(0, height, 0),
        bar(width + 0.02, 0.13, depth + 0.04, 0.04, P.coral).move(0, 1.06, 0),
        bar(width - 0.1, 0.09, depth - 0.1, 0.02, P.iron).move(0, 0.4, 0),
    );
    const pane = (w: number) => box(w, 0.62, 0.05, 0.05, (p) => tone(P.glass, 1.05 + p[1] * 0.5)).shine(Lit.lowPane);
    // Panes are 1 wide and 1.2 apart. A width of 8 gives floor(6.4 / 1.2) = 5 panes, with middles
    // from -2.5 to 2.3.
    const count = Math.floor((width - 1.6) / 1.2);
    for (let i = 0; i < count; i++) shape.add(pane(1).move(-width / 2 + 1.5 + i * 1.2, height - 0.52, south - 0.045));
    // This is the windscreen: a pane as wide as the bus is deep, turned to face west.
    shape.add(
        pane(depth - 0.7)
            .turn(0, -90)
            .move(-width / 2 + 0.07, height - 0.55, 0),
    );
    // The headlights end up at 0.3 times the depth on either side of the middle.
    for (const z of [-0.75, 0.75]) {
        shape.add(
            ball(0.08, 0.13, 0.13, 8, 5, '#FFF7DC')
                .move(-width / 2, 0.8, z * (depth / 2.5))
                .shine(),
        );
    }
    // The wheel's radius of 0.46 is a little more than its height of 0.44, so it sinks slightly
    // into the road instead of floating.
    for (const x of [-width / 2 + 1.5, width / 2 - 1.7]) shape.add(wheel().move(x, 0.44, south - 0.02));
    shape.add(badge(0.3, P.white, 0.05).move(width / 2 - 0.8, 1.5, south));
    return shape;
}

/** A bus shelter, open to the north. Seen from the camera, people appear and disappear behind its roof. */
export function shelter(width: number, depth: number, height: number): Shape {
    const shape = join(
        bar(width + 0.2, 0.16, depth + 0.4, 0.06, P.coral).move(0, height - 0.08, 0),
        bar(width + 0.24, 0.06, depth + 0.44, 0.02, P.white).move(0, height - 0.2, 0),
        bar(width - 0.2, height - 0.75, 0.07, 0.02, '#BDEBFA').move(0, height / 2 + 0.12, depth / 2 - 0.1),
        bar(width - 0.8, 0.07, 0.34, 0.02, P.woodLight).move(0, 0.48, 0.05),
    );
    // This counts the gaps, so there is one post more: a width of 6 gives 3 gaps and 4 posts. The
    // minimum of 2 also prevents a division by zero in a narrow shelter.
    const posts = Math.max(2, Math.round(width / 2));
    for (let i = 0; i <= posts; i++) {
        const x = (i / posts - 0.5) * (width - 0.2);
        shape.add(box(0.12, height - 0.1, 0.12, 0.03, P.iron).move(x, (height - 0.1) / 2, depth / 2 - 0.1));
    }
    // The sign of the stop stands 0.5 west of the shelter, outside the given width.
    return shape.add(
        tube([-width / 2 - 0.5, 0, 0, -width / 2 - 0.5, 2.1, 0], 0.05, 7, P.iron, 1),
        cylinder(0.3, 0.06, 0.02, 16, P.cobalt)
            .turn(90, 0)
            .move(-width / 2 - 0.5, 2.2, 0),
        badge(0.15, P.white, 0.03).move(-width / 2 - 0.5, 2.2, 0.07),
    );
}

/**
 * The counter and the opening face south.
 */
export function kiosk(width: number, depth: number, height: number): Shape {
    const shape = join(
        pillow(width - 0.3, height - 0.35, depth - 0.1, 0.05, 1, P.mint),
        bar(width - 0.2, 0.12, depth, 0.03, P.white).move(0, 0.06, 0),
        bar(width - 0.9, 0.08, 0.4, 0.03, P.white).move(0, 0.95, depth / 2),
        bar(width - 1.1, 0.72, 0.04, 0.01, '#5A6488').move(0, 1.38, depth / 2 - 0.03),
    );
    // The stripes share the width evenly instead of being exactly 0.42 wide: a width of 3 gives 7
    // stripes of about 0.43.
    const stripes = Math.round(width / 0.42);
    for (let i = 0; i < stripes; i++) {
        const colour: Colour = i % 2 ? P.white : P.coral;
        const awning = box(width / stripes, 0.07, depth + 0.75, 0.02, colour).turn(10, 0);
        // The awning is tilted before it is moved, and shifted by 0.22 so that it sticks out
        // further over the counter than at the back.
        shape.add(awning.move(((i + 0.5) / stripes - 0.5) * width, height - 0.1, 0.22));
    }
    const sweets: Colour[] = [P.sun, P.pink, P.violet, P.coral, P.sky];
    for (let i = 0; i < 9; i++) {
        // Nine jars stand in a row on the counter, whose top is at 0.99. The five colours start
        // again at the sixth jar.
        shape.add(
            cylinder(0.12, 0.26, 0.02, 9, sweets[i % 5]).move(
                ((i + 0.5) / 9 - 0.5) * (width - 1.2),
                1,
                depth / 2 - 0.02,
            ),
        );
    }
    return shape;
}
