import { type Affine, type Box, identity } from './affine';
import type { Ink } from './color';

export const COLOR = 0;
export const IMAGE = 1;
export const TEXT = 2;
/** A blurred shadow. Its shader needs positions in the node's units, so each shadow has its own draw call. */
export const SHADOW = 3;

const TEXT_VERTEX_STEP = 32;

/** Numbers per point: x and y, u and v in the texture, and for text an offset in texels. */
export const NUMBERS_PER_POINT = 6;

/** Where and how a mesh was last written into the buffers of `Vertices`. `list` identifies the call of `write`. */
export type Written = {
    list: number;
    point: number;
    base: number;
    from: number;
    opacity: number;
    isSnapped: boolean;
    at: Affine;
};

/** Triangles with one shader and one texture. Those of a node are in the node's units, and cached between frames. */
export class Mesh {
    points: number[] = [];
    /** Opacity of each point: 0 on the outside of an antialiased edge. */
    shares: number[] = [];
    colors: Ink[] = [];
    index: number[] = [];
    /** Second vertex colour, used only for text: `WITH_OUTLINE` or `FILL_ONLY`. */
    extra: Ink = 0xffffffff;
    /**
     * Scale for which the glyphs were drawn; 0 if the mesh is no text. Shown at this scale and not rotated, glyphs are
     * snapped to whole pixels.
     */
    cellScale = 0;
    shadow: { box: Box; blur: number } | null = null;
    readonly written: Written = { list: 0, point: 0, base: 0, from: 0, opacity: 0, isSnapped: false, at: identity() };

    constructor(
        readonly kind: number,
        readonly texture: unknown,
        public bounds: Box,
    ) {}

    get size() {
        return this.shares.length;
    }

    /**
     * Number of vertices to reserve. Rounded up for texts, so that a slightly longer one rarely moves the vertices of
     * later meshes.
     */
    get room() {
        return this.kind === TEXT ? Math.ceil(this.size / TEXT_VERTEX_STEP) * TEXT_VERTEX_STEP : this.size;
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

    /** Adds a point interpolated between two others. */
    between(from: number, to: number, share: number) {
        const at = (field: number) => {
            const a = this.points[from * NUMBERS_PER_POINT + field];
            return a + (this.points[to * NUMBERS_PER_POINT + field] - a) * share;
        };
        const alpha = this.shares[from] + (this.shares[to] - this.shares[from]) * share;
        return this.point(at(0), at(1), at(2), at(3), alpha, at(4), at(5));
    }

    /** Position of a point in the node's units, including the pixel offset of glyphs. */
    placeOf(point: number): [number, number] {
        const i = point * NUMBERS_PER_POINT;
        const pixel = this.cellScale ? 1 / this.cellScale : 0;
        return [this.points[i] + this.points[i + 4] * pixel, this.points[i + 1] + this.points[i + 5] * pixel];
    }
}
