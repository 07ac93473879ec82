import { blend, type Colour } from 'content/models/kit/colour';
import { disc, fan, gleamOf, type Point, plate, roundedRectangle } from 'content/models/kit/flat';
import type { Clip, Model, Part } from 'content/models/kit/model';
import { P } from 'content/models/kit/palette';
import { cylinder } from 'content/models/kit/round';
import { join, type Shape } from 'content/models/kit/shape';
import { clamp, type Vec } from 'content/models/kit/vector';

/** Rotation that turns a shape which faces +z to the school's camera. */
export const TO_CAMERA: Vec = [-45, -55, 0];

/** Square that shows an icon of the atlas. */
export const iconSquare = fan(roundedRectangle(0.36, 0.36, 0.09), P.white);
export const iconRound = fan(
    Array.from({ length: 20 }, (_, i): Point => [Math.cos(i * 0.31416) * 0.2, Math.sin(i * 0.31416) * 0.2]),
    P.white,
);

/** A speech bubble whose tip points at the origin. */
export function bubble(width: number, height: number, paint: Colour = P.white, rim: Colour = '#E9DDF6'): Shape {
    const radius = Math.min(width, height) * 0.36;
    const middle = height / 2 + 0.1;
    const shade = (p: Vec) => blend(rim, paint, clamp(0.55 + (p[1] / height) * 1.6));
    const tip: Point[] = [
        [-0.09, 0.13],
        [0.09, 0.13],
        [0, 0],
    ];
    return join(
        plate(roundedRectangle(width + 0.05, height + 0.05, radius + 0.02, 4), 0.04, 0, rim).move(0, middle, -0.02),
        plate(roundedRectangle(width, height, radius, 4), 0.05, 0.02, shade).move(0, middle, 0.01),
        plate(tip, 0.05, 0.01, blend(rim, paint, 0.6)).move(0, 0, 0),
    ).shine();
}

export const gleam = (size: number): Shape => gleamOf(size, '#FFF3B0').shine();

export const coin = (radius: number): Shape =>
    join(
        cylinder(radius, radius * 0.26, radius * 0.08, 14, P.sunDark).move(0, -radius * 0.13, 0),
        ...[0, 180].map((side) =>
            disc(radius * 0.72, 14, '#FFE27A')
                .turn(-90 + side, 0)
                .move(0, (side ? -1 : 1) * radius * 0.15, 0),
        ),
    )
        .turn(90, 0)
        .shine();

export const effect = (parts: Part[], clips: Clip[] = []): Model => ({ parts, clips });
