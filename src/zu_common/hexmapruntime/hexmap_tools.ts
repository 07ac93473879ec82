/** [x0, x1, z0, z1] */
export type Rectangle = [number, number, number, number];

/** Geometry on the ground plane. */
export const HexMapTools = {
    // The rectangle is centred on the origin and its edges count as inside: with a `halfWidth` of
    // 2, an `x` of 2 or -2 passes.
    checkRectContainPosition(halfWidth: number, halfDepth: number, x: number, z: number): boolean {
        return x >= -halfWidth && x <= halfWidth && z >= -halfDepth && z <= halfDepth;
    },

    // `inverse` flips the sign of the sine, which turns the other way by the same angle.
    rotatePos(cos: number, sin: number, x: number, z: number, inverse: boolean, out: number[]) {
        const s = inverse ? -sin : sin;
        out[0] = cos * x - s * z;
        out[1] = s * x + cos * z;
    },

    /** Returns the axis-aligned bounding box of a rotated rectangle. */
    rotateAABB([x0, x1, z0, z1]: Rectangle, angle: number): Rectangle {
        const cos = Math.cos(angle);
        const sin = Math.sin(angle);
        const corners = [
            [x0, z0],
            [x0, z1],
            [x1, z0],
            [x1, z1],
        ];
        // Turns the corners in the same sense as `rotatePos` with `inverse` set: [0, 2, 0, 1] at a
        // quarter turn gives about [0, 1, -2, 0].
        const xs = corners.map(([x, z]) => cos * x + sin * z);
        const zs = corners.map(([x, z]) => -sin * x + cos * z);
        return [Math.min(...xs), Math.max(...xs), Math.min(...zs), Math.max(...zs)];
    },
};
