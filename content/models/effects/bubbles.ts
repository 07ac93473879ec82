import { arc, stroke } from 'content/models/kit/chalk';
import { blend, type Colour } from 'content/models/kit/colour';
import { badge, disc, fan, heart, type Point, plate, star } from 'content/models/kit/flat';
import type { Models } from 'content/models/kit/furniture';
import type { Model, Part } from 'content/models/kit/model';
import { along, bob, breathe, clip, comeAndGo, evenly, popped } from 'content/models/kit/motion';
import { P } from 'content/models/kit/palette';
import { join, type Shape } from 'content/models/kit/shape';
import { TURN, type Vec } from 'content/models/kit/vector';
import { padlock } from 'content/models/rooms/plots';
import { bubble, coin, effect, iconRound, iconSquare, TO_CAMERA } from './parts';

/** Turns its children to the camera. Clips animate `face`. */
const facing = (...children: Part[]): Part => ({
    name: 'root',
    turn: TO_CAMERA,
    children: [{ name: 'face', children }],
});

const icon = (scale: number, at: Vec): Part => ({
    name: 'eff_icon_fang',
    instanceID: 'eff_icon_fang',
    shape: iconSquare,
    material: 'eff_icon_mat',
    at,
    scale: evenly(scale),
});

/** The lock that floats over a plot for sale. */
const lockSign = () =>
    effect(
        [
            facing({
                name: 'eff_tips01',
                instanceID: 'eff_tips01',
                at: [0, 1.5, 0],
                shape: join(bubble(0.94, 0.86, '#FFF6E0', P.sun), padlock().scale(1.35).move(0, 0.46, 0.14).shine()),
            }),
        ],
        [clip('eff_tips01', bob('face', 1.6, [0, 0, 0], 0.16), breathe('face', 1.6, 0.04))],
    );

/** A bubble over a room that lacks staff, or over a student who asks for something. */
const hint = () =>
    effect(
        [
            facing(
                { name: 'eff_tishi_qipao', instanceID: 'eff_tishi_qipao', shape: bubble(0.48, 0.44) },
                icon(1, [0, 0.32, 0.045]),
            ),
        ],
        [clip('eff_tishi', bob('face', 1.4, [0, 0, 0], 0.06), breathe('face', 1.4, 0.05))],
    );

/** A bubble with an icon, shown over a student. It pops up, then wiggles. */
const request = () =>
    effect(
        [
            facing(
                { name: 'bubble', shape: bubble(0.5, 0.46, P.white, P.coral) },
                {
                    name: 'eff_dianji_kuang',
                    instanceID: 'eff_dianji_kuang',
                    shape: iconSquare,
                    material: 'eff_icon_mat',
                    at: [0, 0.33, 0.04],
                    scale: evenly(1.12),
                },
                icon(0.94, [0, 0.33, 0.05]),
            ),
        ],
        [
            clip(
                'eff_dianji01',
                along('face', 'scale', 0.45, (t) => evenly(popped(t))),
            ),
            clip(
                'eff_dianji02',
                along('face', 'rotation', 1.2, (t) => [0, 0, t < 0.5 ? Math.sin(t * 2 * TURN) * 7 : 0]),
                along('face', 'scale', 1.2, (t) => evenly(1 + 0.06 * Math.sin(t * TURN) ** 2)),
            ),
        ],
    );

const mood = () =>
    effect(
        [
            facing(
                {
                    name: 'ring',
                    shape: join(disc(0.235, 22, '#E9DDF6'), disc(0.22, 22, P.white).move(0, 0, 0.004))
                        .move(0, 0.26, 0)
                        .shine(),
                },
                {
                    name: 'eff_icon_yuan',
                    instanceID: 'eff_icon_yuan',
                    shape: iconRound,
                    material: 'eff_icon_mat',
                    at: [0, 0.26, 0.01],
                },
            ),
        ],
        [
            clip(
                'eff_biaoqing',
                along('face', 'scale', 2, (t) => evenly(comeAndGo(t))),
                along('face', 'translation', 2, (t) => [0, 0.2 * t, 0]),
            ),
        ],
    );

/** A bubble that shows that the shop's till has money in it. */
const fullTill = () =>
    effect(
        [facing({ name: 'bubble', shape: join(bubble(0.7, 0.64, '#FFF6E0', P.sun), coin(0.2).move(0, 0.43, 0.09)) })],
        [clip('eff_money01', bob('face', 1.2, [0, 0, 0], 0.14), breathe('face', 1.2, 0.05))],
    );

const line = (points: Point[], colour: Colour = P.ink, width = 0.035): Shape =>
    stroke(points, width, colour).move(0, 0, 0.012);

function face(colour: Colour, ...features: Shape[]): Shape {
    const skin = disc(0.25, 22, (p) => blend(colour, P.white, Math.max(0, p[1]) * 0.9));
    const rim = disc(0.275, 22, P.white).move(0, 0, -0.01);
    return join(rim, skin, ...features)
        .move(0, 0.3, 0)
        .shine();
}

const eyes = (y: number, size: number): Shape =>
    join(...[-0.09, 0.09].map((x) => disc(size, 10, P.ink, size * 1.5).move(x, y, 0.012)));

/** An answer to a tap: a face that grows, shakes in its own way and disappears. */
function answer(name: string, shape: Shape, shake: (t: number) => Vec): Model {
    return effect(
        [facing({ name: 'mood', shape })],
        [
            clip(
                name,
                along('face', 'scale', 1.5, (t) => evenly(comeAndGo(t) * 1.15)),
                along('face', 'rotation', 1.5, shake),
            ),
        ],
    );
}

const answers: Models = {
    eff_dianji_kaixin: () =>
        answer(
            'eff_dianji_kaixin',
            join(
                face(
                    P.sun,
                    line(arc(-0.09, 0.03, 0.045, 6, 20, 160)),
                    line(arc(0.09, 0.03, 0.045, 6, 20, 160)),
                    fan(arc(0, -0.03, 0.1, 10, 180, 360), '#C4524F').move(0, 0, 0.012),
                ),
                ...[-1, 1].map((side) =>
                    plate(heart(0.16), 0.02, 0, P.coral)
                        .move(side * 0.3, 0.55, 0)
                        .shine(),
                ),
            ),
            (t) => [0, 0, Math.sin(t * TURN * 2) * 10],
        ),
    eff_dianji_jingkong: () =>
        answer(
            'eff_dianji_jingkong',
            face(
                '#8CC8FF',
                eyes(0.05, 0.035),
                disc(0.05, 12, '#C4524F', 0.07).move(0, -0.11, 0.012),
                line(
                    [
                        [-0.17, 0.2],
                        [-0.17, 0.1],
                    ],
                    P.cobalt,
                    0.02,
                ),
                line(
                    [
                        [-0.13, 0.22],
                        [-0.13, 0.13],
                    ],
                    P.cobalt,
                    0.02,
                ),
            ),
            (t) => [0, 0, Math.sin(t * TURN * 9) * 5],
        ),
    eff_dianji_fennu: () =>
        answer(
            'eff_dianji_fennu',
            join(
                face(
                    '#FF7A66',
                    eyes(0.02, 0.028),
                    line([
                        [-0.16, 0.13],
                        [-0.05, 0.07],
                    ]),
                    line([
                        [0.16, 0.13],
                        [0.05, 0.07],
                    ]),
                    line(arc(0, -0.17, 0.08, 8, 30, 150)),
                ),
                plate(star(0.09, 0.03, 4), 0.02, 0, P.coralDark)
                    .move(-0.22, 0.56, 0)
                    .shine(),
            ),
            (t) => [0, 0, Math.sin(t * TURN * 4) * 8],
        ),
    eff_jingxing: () =>
        effect(
            [
                facing({
                    name: 'star',
                    shape: join(badge(0.3, P.sun, 0.05), badge(0.2, '#FFF3B0', 0.06))
                        .move(0, 0.3, 0)
                        .shine(),
                }),
            ],
            [
                clip(
                    'eff_jingxing',
                    along('face', 'scale', 0.9, (t) => evenly(comeAndGo(t))),
                    along('face', 'rotation', 0.9, (t) => [0, 0, (1 - t) ** 2 * 160]),
                ),
            ],
        ),
};

export const bubbles: Models = {
    eff_tips01: lockSign,
    eff_tishi: hint,
    eff_dianji: request,
    eff_biaoqing: mood,
    eff_money01: fullTill,
    ...answers,
};
