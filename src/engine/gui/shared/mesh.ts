import { type Affine, type Box, identity } from './affine';
import type { Ink } from './color';

export const COLOR = 0;
export const IMAGE = 1;
export const TEXT = 2;
/** A blurred shadow: its program reads the place inside the node, so it is drawn by itself. */
export const SHADOW = 3;

const TEXT_ROOM = 32;

/** x, y in the node's units; place in the texture; offset from there in whole screen pixels (text only). */
export const POINT = 6;

/** In which list of vertices a mesh was written last, where its points and indices lie there, and how it was placed. */
export type Written = {
    list: number;
    point: number;
    base: number;
    from: number;
    opacity: number;
    level: boolean;
    at: Affine;
};

/** What one node paints with one program and one texture, in the node's own units. Kept until its look changes. */
export class Mesh {
    points: number[] = [];
    /** Share of its colour's alpha that a point keeps: 0 on the outside of a soft rim. */
    shares: number[] = [];
    colors: Ink[] = [];
    index: number[] = [];
    /** Second colour of a point: the stroke's for text. */
    extra: Ink = 0xffffffff;
    /** Texts are snapped to whole pixels while their cells are shown at this scale. */
    cellScale = 0;
    shadow: { box: Box; blur: number } | null = null;
    readonly written: Written = { list: 0, point: 0, base: 0, from: 0, opacity: 0, level: false, at: identity() };

    constructor(
        readonly kind: number,
        readonly texture: unknown,
        public bounds: Box,
    ) {}

    get size() {
        return this.shares.length;
    }

    /** Points to keep free for it: a text that gets a little longer must not push all others on. */
    get room() {
        return this.kind === TEXT ? Math.ceil(this.size / TEXT_ROOM) * TEXT_ROOM : this.size;
    }

    point(x: number, y: number, u = 0, v = 0, share = 1, px = 0, py = 0) {
        this.points.push(x, y, u, v, px, py);
        this.shares.push(share);
        return this.shares.length - 1;
    }

    quad(l: number, t: number, r: number, b: number, u0 = 0, v0 = 0, u1 = 0, v1 = 0) {
        const i = this.point(l, t, u0, v0);
        this.point(r, t, u1, v0);
        this.point(r, b, u1, v1);
        this.point(l, b, u0, v1);
        this.index.push(i, i + 1, i + 2, i, i + 2, i + 3);
    }

    /** A new point on the way from one to another. */
    between(from: number, to: number, share: number) {
        const at = (field: number) => {
            const a = this.points[from * POINT + field];
            return a + (this.points[to * POINT + field] - a) * share;
        };
        const alpha = this.shares[from] + (this.shares[to] - this.shares[from]) * share;
        return this.point(at(0), at(1), at(2), at(3), alpha, at(4), at(5));
    }

    /** Where a point lies in the node, the pixels of a text's cell included. */
    placeOf(point: number): [number, number] {
        const i = point * POINT;
        const pixel = this.cellScale ? 1 / this.cellScale : 0;
        return [this.points[i] + this.points[i + 4] * pixel, this.points[i + 1] + this.points[i + 5] * pixel];
    }
}
