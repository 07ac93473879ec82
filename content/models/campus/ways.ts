import { road, type Way, ways } from 'content/campus/land';
import { blend } from 'content/models/kit/colour';
import { slab } from 'content/models/kit/flat';
import { P } from 'content/models/kit/palette';
import { lathe } from 'content/models/kit/round';
import { join, Shape } from 'content/models/kit/shape';
import { TURN, type Vec } from 'content/models/kit/vector';
import { paving } from 'content/models/rooms/floors';
import type { Box } from 'content/rooms/form';

/** Cuts holes out of a box. Returns the boxes that remain. */
function without(whole: Box, holes: Box[]): Box[] {
    return holes.reduce(
        (pieces, [west, north, east, south]) =>
            pieces.flatMap((piece): Box[] => {
                const [a, b, c, d] = piece;
                if (west >= c || east <= a || north >= d || south <= b) return [piece];
                const [top, bottom] = [Math.max(b, north), Math.min(d, south)];
                const around: Box[] = [
                    [a, b, c, top],
                    [a, bottom, c, d],
                    [a, top, west, bottom],
                    [east, top, c, bottom],
                ];
                return around.filter(([w, n, e, s]) => e - w > 0.01 && s - n > 0.01);
            }),
        [whole],
    );
}

/** Rings of paving stones around the flag. */
function plaza([x, z, radius]: NonNullable<Way['disc']>): Shape {
    const shape = lathe([radius + 0.12, -0.04, radius + 0.12, 0.004, 0, 0.004], 40, P.pavingGroove).move(x, 0, z);
    for (let ring = 0; ring < 3; ring++) {
        const [outer, inner] = [radius - ring * 0.68, radius - ring * 0.68 - 0.64];
        const count = Math.round(outer * 5.5);
        for (let i = 0; i < count; i++) {
            const side = (share: number, r: number): Vec => {
                const a = ((i + share + ring * 0.5) / count) * TURN;
                return [x + Math.cos(a) * r, 0.012, z + Math.sin(a) * r];
            };
            const colour = blend(P.paving, (i * 7 + ring) % 3 ? P.pavingLight : P.pavingDark, ((i * 37) % 10) / 14);
            const corners = [side(0.03, inner), side(0.97, inner), side(0.97, outer), side(0.03, outer)];
            const [a, b, c, d] = corners.map((corner) => shape.vertex(corner, [0, 1, 0], colour));
            shape.quad(a, b, c, d);
        }
    }
    return shape;
}

export function paths(): Shape {
    const shape = new Shape();
    const laid: Box[] = [];
    ways.forEach(({ box: way, disc }, i) => {
        if (disc) shape.add(plaza(disc));
        if (!way) return;
        const [west, north, east, south] = way;
        shape.add(slab(west - 0.1, north - 0.1, east + 0.1, south + 0.1, -0.03, P.pavingGroove));
        for (const piece of without(way, laid)) shape.add(paving(piece, -0.004, i + 4));
        laid.push(way);
    });
    return shape;
}

export function street(): Shape {
    const [west, north, east, south] = road;
    const middle = (north + south) / 2;
    const shape = join(
        slab(west, north, east, south, -0.038, '#C9C3D2', 8),
        slab(west, north, east, north + 0.14, -0.034, '#B3ACC0'),
        slab(west, south - 0.14, east, south, -0.034, '#B3ACC0'),
    );
    /** West and east end of the zebra crossing at the school gate. */
    const crossing = [17.6, 20.4];
    for (let x = west; x < east; x += 3) {
        if (x + 1.4 < crossing[0] - 0.3 || x > crossing[1] + 0.3) {
            shape.add(slab(x, middle - 0.08, x + 1.4, middle + 0.08, -0.032, P.white));
        }
    }
    for (let z = north + 0.35; z < south - 0.4; z += 0.9)
        shape.add(slab(crossing[0], z, crossing[1], z + 0.5, -0.032, P.white));
    return shape;
}
