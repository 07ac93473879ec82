/*
 * Packs the meshes of all batches into one vertex array and one index array, in batch order.
 * `write` first makes room, then walks the meshes while counting points and indices, and stores in
 * each batch where its indices start, how many there are and which base they count from. Each mesh
 * carries a record of its last placement; comparing it with the current one decides whether
 * indices, vertices, both or neither are written.
 */
import { copy } from './affine';
import type { Batch, MeshInstance } from './batches';
import { alphaOf, type Ink } from './color';
import { NUMBERS_PER_POINT, SHADOW, type Written } from './mesh';

/** Bytes per vertex: position 8, texture coordinates 8, colour 4, extra 4. */
export const BYTES_PER_VERTEX = 24;
const WORDS_PER_VERTEX = BYTES_PER_VERTEX / 4;
/**
 * A 16-bit index reaches 65536 points, so indices count from the base of their batch. After a
 * batch of 40000 points, one of 30000 would end at 70000, so it gets base 40000 and its indices
 * start from 0 again.
 */
const MAX_POINTS = 65536;

/**
 * Vertex and index buffers of a surface. `write` skips meshes that are already at the same place in the buffers, with
 * the same transform and opacity.
 */
export class Vertices {
    floats = new Float32Array(1 << 14);
    index = new Uint16Array(1 << 13);
    /** Number of `floats` in use. */
    filled = 0;
    /** Number of entries of `index` in use. */
    indices = 0;
    /**
     * Same memory as `floats`, for storing colours as whole numbers; it must be replaced whenever
     * `floats` is.
     */
    private colorView = new Uint32Array(this.floats.buffer);
    /** Identifies the call of `write`, to recognise the meshes that the previous call has written. */
    private list = 1;

    write(batches: Batch[]) {
        const points = batches.reduce((sum, batch) => sum + batch.points, 0);
        const corners = batches.reduce(
            (sum, b) => sum + b.instances.reduce((n, use) => n + use.mesh.index.length, 0),
            0,
        );
        this.reserve(points * WORDS_PER_VERTEX, corners);
        this.list++;
        const out = this.index;
        let point = 0;
        let base = 0;
        let at = 0;
        for (const batch of batches) {
            if (point - base + batch.points > MAX_POINTS) base = point;
            batch.base = base;
            batch.from = at;
            for (const use of batch.instances) {
                const { index, written, room } = use.mesh;
                // A mesh used twice in one call already has the current number at its second use,
                // so it is written again there: its single record can't describe two places.
                const isKept = written.list === this.list - 1 && written.point === point;
                // Indices depend on the base and on their own position, so they can be stale even
                // where the vertices are still right.
                if (!isKept || written.base !== base || written.from !== at) {
                    const first = point - base;
                    for (let i = 0; i < index.length; i++) out[at + i] = first + index[i];
                }
                if (!isKept || !isPlacedAs(written, use)) this.place(use, point);
                written.list = this.list;
                written.point = point;
                written.base = base;
                written.from = at;
                at += index.length;
                point += room;
            }
            batch.count = at - batch.from;
        }
        this.indices = at;
        this.filled = point * WORDS_PER_VERTEX;
    }

    private reserve(floats: number, indices: number) {
        if (floats <= this.floats.length && indices <= this.index.length) return;
        this.list++; // the new buffers are empty, so all meshes must be written again
        this.floats = new Float32Array(floats * 2);
        this.colorView = new Uint32Array(this.floats.buffer);
        this.index = new Uint16Array(indices * 2);
    }

    private place({ mesh, at, opacity, isSnapped }: MeshInstance, point: number) {
        const { floats, colorView } = this;
        const { points, colors, extra, kind, cellScale, written } = mesh;
        copy(at, written.at);
        written.opacity = opacity;
        written.isSnapped = isSnapped;
        const { a, b, c, d, e, f } = at;
        const pixel = cellScale ? 1 / cellScale : 0;
        // rounds the pen position to whole pixels and moves the glyph with it
        const snap = isSnapped && cellScale > 0;
        for (let i = 0, to = point * WORDS_PER_VERTEX; i < colors.length; i++, to += WORDS_PER_VERTEX) {
            const from = i * NUMBERS_PER_POINT;
            let x = points[from];
            let y = points[from + 1];
            if (snap) {
                // Only scale and shift are used here, so snapping suits transforms without
                // rotation or skew. With a = 1, x = 10.4, e = 5.3 and an offset of -2, 15.7 rounds
                // to 16 and the result is 14.
                floats[to] = Math.round(a * x + e) + points[from + 4];
                floats[to + 1] = Math.round(d * y + f) + points[from + 5];
            } else if (kind === SHADOW) {
                floats[to] = x;
                floats[to + 1] = y;
            } else {
                x += points[from + 4] * pixel;
                y += points[from + 5] * pixel;
                floats[to] = a * x + c * y + e;
                floats[to + 1] = b * x + d * y + f;
            }
            floats[to + 2] = points[from + 2];
            floats[to + 3] = points[from + 3];
            colorView[to + 4] = dim(colors[i], opacity);
            colorView[to + 5] = extra;
        }
    }
}

function isPlacedAs(written: Written, { at, opacity, isSnapped }: MeshInstance) {
    const { at: was } = written;
    if (written.opacity !== opacity || written.isSnapped !== isSnapped || was.e !== at.e || was.f !== at.f)
        return false;
    return was.a === at.a && was.b === at.b && was.c === at.c && was.d === at.d;
}

/**
 * Scales the alpha alone and rounds it: alpha 255 at opacity 0.5 gives 128. The shift can make the
 * result negative, but a `Uint32Array` stores the same 32 bits as unsigned.
 */
const dim = (color: Ink, opacity: number) =>
    opacity === 1 ? color : (color & 0xffffff) | (((alphaOf(color) * opacity + 0.5) | 0) << 24);
