/** Bounding volume hierarchy of triangles, for ray casting. */
export class RayTree {
    /** Three corners (nine numbers) per triangle, in the order of the tree's leaves. */
    private readonly triangles: Float64Array;
    /** Six numbers per node: lowest and highest corner. */
    private readonly boxes: Float64Array;
    /** Two numbers per node: the second child and 0, or for a leaf, its first triangle and number of triangles. */
    private readonly links: Int32Array;
    private readonly stack = new Int32Array(64);

    constructor(positions: ArrayLike<number>, indices: ArrayLike<number>) {
        const count = indices.length / 3;
        const corners = new Float64Array(count * 9);
        for (let i = 0; i < indices.length; i++) {
            for (let k = 0; k < 3; k++) corners[i * 3 + k] = positions[indices[i] * 3 + k];
        }
        const order = Int32Array.from({ length: count }, (_, i) => i);
        const boxes: number[] = [];
        const links: number[] = [];
        build(corners, order, 0, count, boxes, links);
        this.boxes = Float64Array.from(boxes);
        this.links = Int32Array.from(links);
        this.triangles = new Float64Array(count * 9);
        order.forEach((from, to) => {
            this.triangles.set(corners.subarray(from * 9, from * 9 + 9), to * 9);
        });
    }

    /**
     * Returns the distance from a point along a unit direction to the nearest triangle, at most `limit`. It is called
     * millions of times, hence plain numbers instead of vectors.
     */
    reach(x: number, y: number, z: number, dx: number, dy: number, dz: number, limit: number): number {
        const { boxes, links, stack, triangles: t } = this;
        const ix = 1 / dx;
        const iy = 1 / dy;
        const iz = 1 / dz;
        let best = limit;
        let top = 0;
        stack[top++] = 0;
        while (top > 0) {
            const node = stack[--top];
            const b = node * 6;
            const x0 = (boxes[b] - x) * ix;
            const x1 = (boxes[b + 3] - x) * ix;
            const y0 = (boxes[b + 1] - y) * iy;
            const y1 = (boxes[b + 4] - y) * iy;
            const z0 = (boxes[b + 2] - z) * iz;
            const z1 = (boxes[b + 5] - z) * iz;
            const near = Math.max(Math.min(x0, x1), Math.min(y0, y1), Math.min(z0, z1));
            const far = Math.min(Math.max(x0, x1), Math.max(y0, y1), Math.max(z0, z1));
            if (far < -1e-9 || near > best || near > far + 1e-9) continue;
            const count = links[node * 2 + 1];
            if (count === 0) {
                stack[top++] = node + 1;
                stack[top++] = links[node * 2];
                continue;
            }
            const first = links[node * 2] * 9;
            for (let i = first; i < first + count * 9; i += 9) {
                const distance = hit(t, i, x, y, z, dx, dy, dz);
                if (distance > 1e-4 && distance < best) best = distance;
            }
        }
        return best;
    }
}

/** Returns the distance to the triangle that begins at `t[i]`: negative behind the ray's start, Infinity for a miss. */
function hit(t: Float64Array, i: number, x: number, y: number, z: number, dx: number, dy: number, dz: number): number {
    const ax = t[i + 3] - t[i];
    const ay = t[i + 4] - t[i + 1];
    const az = t[i + 5] - t[i + 2];
    const bx = t[i + 6] - t[i];
    const by = t[i + 7] - t[i + 1];
    const bz = t[i + 8] - t[i + 2];
    const px = dy * bz - dz * by;
    const py = dz * bx - dx * bz;
    const pz = dx * by - dy * bx;
    const det = ax * px + ay * py + az * pz;
    if (det < 1e-12 && det > -1e-12) return Infinity;
    const sx = x - t[i];
    const sy = y - t[i + 1];
    const sz = z - t[i + 2];
    const u = (sx * px + sy * py + sz * pz) / det;
    if (u < 0 || u > 1) return Infinity;
    const qx = sy * az - sz * ay;
    const qy = sz * ax - sx * az;
    const qz = sx * ay - sy * ax;
    const v = (dx * qx + dy * qy + dz * qz) / det;
    if (v < 0 || u + v > 1) return Infinity;
    return (bx * qx + by * qy + bz * qz) / det;
}

/** Adds a node. Splits its triangles along the longest side of their bounding box, until at most four are left. */
function build(
    corners: Float64Array,
    order: Int32Array,
    start: number,
    end: number,
    boxes: number[],
    links: number[],
): void {
    const node = links.length / 2;
    const low = [Infinity, Infinity, Infinity];
    const high = [-Infinity, -Infinity, -Infinity];
    for (let i = start; i < end; i++) {
        for (let k = 0; k < 9; k++) {
            const x = corners[order[i] * 9 + k];
            low[k % 3] = Math.min(low[k % 3], x);
            high[k % 3] = Math.max(high[k % 3], x);
        }
    }
    boxes.push(...low, ...high);
    links.push(start, end - start);
    if (end - start <= 4) return;
    const sizes = high.map((h, k) => h - low[k]);
    const axis = sizes.indexOf(Math.max(...sizes));
    const middle = (i: number) => corners[i * 9 + axis] + corners[i * 9 + 3 + axis] + corners[i * 9 + 6 + axis];
    order.subarray(start, end).sort((a, b) => middle(a) - middle(b));
    const half = (start + end) >> 1;
    build(corners, order, start, half, boxes, links);
    links[node * 2] = links.length / 2;
    links[node * 2 + 1] = 0;
    build(corners, order, half, end, boxes, links);
}
