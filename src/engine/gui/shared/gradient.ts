import { alphaOf, fade, type Ink, mix } from './color';
import type { Mesh } from './mesh';

export type Stop = { color: Ink; at: number };

/** `angle` in degrees: 0 runs to the right, 90 downwards. */
export type Gradient = { angle: number; stops: Stop[] };

export type Fill = Ink | Gradient;

export const isVisible = (fill: Fill | null) =>
    fill !== null &&
    (typeof fill === 'number' ? alphaOf(fill) > 0 : fill.stops.some((stop) => alphaOf(stop.color) > 0));

const EDGE = 1e-4;

function colorAt(stops: Stop[], at: number): Ink {
    let last = stops[0];
    for (const stop of stops) {
        if (at <= stop.at) {
            const length = stop.at - last.at;
            return length > 0 ? mix(last.color, stop.color, (at - last.at) / length) : stop.color;
        }
        last = stop;
    }
    return last.color;
}

/**
 * Splits every triangle that crosses the line where `place` is `at`, so that colours are linear within each triangle.
 */
function cut(mesh: Mesh, place: (point: number) => number, at: number) {
    const whole = mesh.index;
    const index: number[] = [];
    for (let i = 0; i < whole.length; i += 3) {
        const sides = [0, 1, 2].map((k) => place(whole[i + k]) - at);
        const above = sides.filter((side) => side > EDGE).length;
        const below = sides.filter((side) => side < -EDGE).length;
        if (!above || !below) {
            index.push(whole[i], whole[i + 1], whole[i + 2]);
            continue;
        }
        // start with the corner that is alone on its side of the line
        const alone = sides.findIndex((side) => (above === 1 ? side > EDGE : side < -EDGE));
        const [a, b, c] = [0, 1, 2].map((k) => whole[i + ((alone + k) % 3)]);
        const [sa, sb, sc] = [0, 1, 2].map((k) => sides[(alone + k) % 3]);
        const ab = mesh.between(a, b, sa / (sa - sb));
        const ac = mesh.between(a, c, sa / (sa - sc));
        index.push(a, ab, ac, ab, b, c, ab, c, ac);
    }
    mesh.index = index;
}

/** Colours a mesh. A gradient covers the box from (0, 0) to (`width`, `height`). */
export function tint(mesh: Mesh, fill: Fill, width: number, height: number) {
    if (typeof fill === 'number') {
        mesh.colors = mesh.shares.map((share) => fade(fill, share));
        return;
    }
    const turn = (fill.angle * Math.PI) / 180;
    const x = Math.cos(turn);
    const y = Math.sin(turn);
    const length = Math.abs(width * x) + Math.abs(height * y) || 1;
    const place = (point: number) => {
        const [px, py] = mesh.placeOf(point);
        return ((px - width / 2) * x + (py - height / 2) * y) / length + 0.5;
    };
    for (const { at } of fill.stops) if (at > 0 && at < 1) cut(mesh, place, at);
    mesh.colors = mesh.shares.map((share, point) => fade(colorAt(fill.stops, place(point)), share));
}
