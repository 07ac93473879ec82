import { bar, box } from 'content/models/kit/box';
import { blend, type Colour } from 'content/models/kit/colour';
import { rectangle } from 'content/models/kit/flat';
import { indoors } from 'content/models/kit/furniture';
import { P } from 'content/models/kit/palette';
import { tube } from 'content/models/kit/round';
import { join, Lit, Shape } from 'content/models/kit/shape';
import type { Vec } from 'content/models/kit/vector';

export interface WallStyle {
    inside: Colour;
    /** Inside of low walls, and of high walls below the rail. */
    lower: Colour;
    outside: Colour;
    plinth: Colour;
}

/** A hole in a wall: `from` and `to` are distances along the wall, `low` and `high` are heights. */
export interface Opening {
    from: number;
    to: number;
    low: number;
    high: number;
}

export interface Wall {
    /** Start and end of the wall's centre line, as [x, z]. */
    from: [number, number];
    to: [number, number];
    /** Direction from the wall towards the room. */
    inward: [number, number];
    height: number;
    openings: Opening[];
    style: WallStyle;
    /** Whether a white post stands at the end `to`. */
    post?: boolean;
}

const THICK = 0.22;
const RAIL = 0.64;
const CURTAIN: [Colour, Colour] = ['#FFCF6B', '#F6AE48'];

/** Moves a wall that was built along x, with the room towards +z, to its place. */
function lay(shape: Shape, { from, to, inward }: Wall): Shape {
    const l = Math.hypot(to[0] - from[0], to[1] - from[1]);
    const [ax, az] = [(to[0] - from[0]) / l, (to[1] - from[1]) / l];
    const turn = ([u, y, w]: Vec): Vec => [ax * u + inward[0] * w, y, az * u + inward[1] * w];
    shape.positions = shape.positions.map(turn);
    shape.normals = shape.normals.map(turn);
    if (ax * inward[1] - az * inward[0] < 0) shape.flip();
    return shape.move(from[0], 0, from[1]);
}

/** Returns 0, `length`, the given places and more between them: the baked shade needs enough vertices. */
function cuts(length: number, fixed: number[], step: number): number[] {
    const known = [...new Set([0, length, ...fixed.map((x) => Math.min(x, length))])].sort((a, b) => a - b);
    return known.flatMap((x, i) => {
        const gap = (known[i + 1] ?? x) - x;
        const parts = Math.max(1, Math.round(gap / step));
        return Array.from({ length: parts }, (_, k) => x + (gap * k) / parts);
    });
}

/** One face of the wall with its holes. */
function face(length: number, wall: Wall, depth: number, paint: (height: number) => Colour): Shape {
    const { height, openings } = wall;
    const across = cuts(
        length,
        openings.flatMap(({ from, to }) => [from, to]),
        0.6,
    );
    const levels = [depth > 0 ? RAIL : 0.2, ...openings.flatMap(({ low, high }) => [low, high])];
    const up = cuts(height, levels, 0.5);
    const shape = new Shape();
    const normal: Vec = [0, 0, Math.sign(depth)];
    for (let i = 0; i + 1 < across.length; i++) {
        for (let j = 0; j + 1 < up.length; j++) {
            const [u, y] = [(across[i] + across[i + 1]) / 2, (up[j] + up[j + 1]) / 2];
            if (openings.some(({ from, to, low, high }) => u > from && u < to && y > low && y < high)) continue;
            const corner = (a: number, b: number) => shape.vertex([a, b, depth], normal, paint(y));
            shape.quad(
                corner(across[i], up[j]),
                corner(across[i + 1], up[j]),
                corner(across[i + 1], up[j + 1]),
                corner(across[i], up[j + 1]),
            );
        }
    }
    return shape;
}

/** The white insides of a hole. */
function reveal({ from, to, low, high }: Opening, height: number): Shape {
    const shape = new Shape();
    const half = THICK / 2;
    const top = Math.min(high, height);
    const sheet = (a: [number, number], b: [number, number], normal: Vec) => {
        const [p, q, r, s] = [
            [...a, -half],
            [...a, half],
            [...b, half],
            [...b, -half],
        ].map((corner) => shape.vertex(corner as Vec, normal, P.white));
        shape.quad(p, q, r, s);
    };
    sheet([from, low], [from, top], [1, 0, 0]);
    sheet([to, low], [to, top], [-1, 0, 0]);
    if (low > 0) sheet([from, low], [to, low], [0, 1, 0]);
    if (high < height) sheet([from, top], [to, top], [0, -1, 0]);
    return shape;
}

/** Stretches of a wall outside the openings for which `isCut` returns true. */
function runs(length: number, openings: Opening[], isCut: (opening: Opening) => boolean): [number, number][] {
    const stops = openings.filter(isCut).sort((a, b) => a.from - b.from);
    const edges = [0, ...stops.flatMap(({ from, to }) => [from, to]), length];
    const pairs = Array.from({ length: edges.length / 2 }, (_, i): [number, number] => [
        edges[i * 2],
        edges[i * 2 + 1],
    ]);
    return pairs.filter(([from, to]) => to - from > 0.05);
}

function curtain(x: number, side: number, { low, high }: Opening): Shape {
    const height = high - low;
    const shape = new Shape();
    const rows = Array.from({ length: 8 }, (_, i) =>
        Array.from({ length: 5 }, (_, j) => {
            const t = j / 4;
            const width = 0.34 * (1 - 0.38 * Math.sin(t * Math.PI * 0.62));
            const fold = Math.cos(i * 2.4);
            const position: Vec = [
                x + side * (0.09 - (width * i) / 7),
                high + 0.1 - t * (height + 0.16),
                THICK / 2 + 0.085 + 0.03 * fold,
            ];
            return shape.vertex(position, [0, 0, 1], blend(...CURTAIN, 0.5 - 0.5 * fold));
        }),
    );
    const tie = box(0.3, 0.06, 0.1, 0.02, P.coral).move(x - side * 0.06, low + height * 0.42, THICK / 2 + 0.085);
    return shape.sheet(rows).smoothNormals().add(tie);
}

export function highWindow(opening: Opening): Shape {
    const { from, to, low, high } = opening;
    const [width, height, x, y] = [to - from, high - low, (from + to) / 2, (low + high) / 2];
    const depth = THICK + 0.05;
    const frame = new Shape();
    for (const side of [-1, 1]) {
        frame.add(
            box(0.075, height + 0.1, depth, 0.02, P.white).move(x + side * (width / 2 - 0.02), y, 0),
            box(width + 0.1, 0.075, depth, 0.02, P.white).move(x, y + side * (height / 2 - 0.02), 0),
        );
    }
    frame.add(
        box(0.05, height, 0.08, 0.014, P.white).move(x, y, 0.02),
        box(width, 0.045, 0.07, 0.014, P.white).move(x, y + height * 0.2, 0.02),
        box(width + 0.26, 0.06, 0.2, 0.02, P.threshold).move(x, low - 0.04, THICK / 2 + 0.07),
        curtain(from, -1, opening),
        curtain(to, 1, opening),
        tube(
            [
                [from - 0.18, high + 0.13, THICK / 2 + 0.1],
                [to + 0.18, high + 0.13, THICK / 2 + 0.1],
            ],
            0.022,
            5,
            '#C98650',
            1,
        ),
    );
    const pane = rectangle(from, low, to, high, (p) => blend(P.glassLight, P.glass, (p[1] - low) / height));
    // Slanting reflections.
    for (const [start, wide] of [
        [0.12, 0.13],
        [0.3, 0.05],
        [0.62, 0.13],
        [0.8, 0.05],
    ]) {
        const gleam = rectangle(0, low + 0.04, wide, high - 0.04, (p) =>
            blend('#FFFFFF', '#D9F4FF', (p[1] - low) / height),
        );
        gleam.warp(([u, v, w]) => [u + from + width * start + ((v - low) / height) * 0.22, v, w + 0.004]);
        pane.add(gleam);
    }
    return join(indoors(frame), pane.shine(Lit.highPane));
}

function lowWindow({ from, to, low, high }: Opening, lower: Colour): Shape {
    const [width, height, x, y] = [to - from, high - low, (from + to) / 2, (low + high) / 2];
    const pane = rectangle(from, low, to, high, (p) => blend('#CFF1FC', '#A9E0F7', (p[1] - low) / height))
        .scale(1, 1, -1)
        .move(0, 0, 0.05 - THICK / 2)
        .shine(Lit.lowPane);
    const shape = join(pane, indoors(rectangle(from, low, to, high, lower).move(0, 0, THICK / 2 - 0.02)));
    for (const side of [-1, 1]) {
        shape.add(
            box(width + 0.08, 0.05, 0.08, 0.014, P.white).move(x, y + (side * height) / 2, -THICK / 2),
            box(0.05, height, 0.08, 0.014, P.white).move(x + (side * width) / 2, y, -THICK / 2),
        );
    }
    return shape.add(box(0.04, height, 0.06, 0.01, P.white).move(x, y, -THICK / 2));
}

export function buildWall(wall: Wall): Shape {
    const { height, openings, style } = wall;
    const length = Math.hypot(wall.to[0] - wall.from[0], wall.to[1] - wall.from[1]);
    const isHigh = height > 1;
    const inner = face(length, wall, THICK / 2, (y) => (!isHigh || y < RAIL ? style.lower : style.inside));
    const outer = face(length, wall, -THICK / 2, (y) => (y < 0.2 ? style.plinth : style.outside));
    const trim = new Shape();
    for (const opening of openings) trim.add(reveal(opening, height));
    if (wall.post) trim.add(box(THICK + 0.1, height + 0.02, THICK + 0.1, 0.034, P.white).move(length, height / 2, 0));

    const over = THICK / 2 + 0.03;
    for (const [from, to] of runs(length, openings, ({ high }) => high >= height)) {
        const [start, end] = [from === 0 ? over : 0.03, to === length ? over : 0.03];
        trim.add(
            bar(to - from + start + end, 0.1, THICK + 0.1, 0.034, P.white).move(
                (from + to + end - start) / 2,
                height + 0.02,
                0,
            ),
        );
    }
    const front = THICK / 2 + 0.013;
    for (const [from, to] of runs(length, openings, ({ low }) => low < 0.1)) {
        trim.add(bar(to - from, 0.1, 0.05, 0.014, P.white).move((from + to) / 2, 0.05, front));
    }
    if (isHigh) {
        for (const [from, to] of runs(length, openings, ({ low, high }) => low < RAIL && high > RAIL)) {
            trim.add(bar(to - from, 0.045, 0.05, 0.014, P.white).move((from + to) / 2, RAIL + 0.01, front));
        }
    }
    const shape = join(indoors(join(inner, trim)), outer);
    for (const opening of openings) {
        if (opening.low < 0.1) continue;
        shape.add(isHigh ? highWindow(opening) : lowWindow(opening, style.lower));
    }
    return lay(shape, wall);
}
