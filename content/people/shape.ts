import { type Figure, partOf, type Vec3 } from 'engine/crowd/body';

/** One cross-section of a limb or a body, an ellipse that lies flat unless it leans. */
export interface Ring {
    at: Vec3;
    wide: number;
    deep?: number;
    bone: string;
    /** 0 in the open, 1 where no light reaches. */
    shade?: number;
}

interface Look {
    color: string;
    slot?: number;
    variant?: number;
}

const TURN = Math.PI * 2;

/** Builds a figure from rings, balls and shells. Triangles wind so that they face outward. */
export class FigureShape {
    private readonly positions: number[] = [];
    private readonly parts: number[] = [];
    private readonly indices: number[] = [];

    constructor(
        private readonly bones: string[],
        private readonly columns: string[],
    ) {}

    private vertex([x, y, z]: Vec3, bone: string, { color, slot = 0, variant = 0 }: Look, shade = 0): number {
        const boneIndex = this.bones.indexOf(bone);
        const column = this.columns.indexOf(color);
        if (boneIndex < 0 || column < 0) throw new Error(`No bone "${bone}" or no colour "${color}"`);
        this.positions.push(x, y, z);
        this.parts.push(boneIndex, partOf(slot, variant), column, Math.round(shade * 255));
        return this.positions.length / 3 - 1;
    }

    /** Two rows of vertices, the upper first, joined by triangles; `closed` rows run round. */
    private join(upper: number[], lower: number[], closed: boolean): void {
        const steps = closed ? upper.length : upper.length - 1;
        for (let i = 0; i < steps; i++) {
            const next = (i + 1) % upper.length;
            this.indices.push(upper[i], lower[i], upper[next], upper[next], lower[i], lower[next]);
        }
    }

    private fan(center: number, rim: number[], up: boolean): void {
        rim.forEach((vertex, i) => {
            const next = rim[(i + 1) % rim.length];
            this.indices.push(center, ...(up ? [vertex, next] : [next, vertex]));
        });
    }

    /** A skin over rings from the top down, with both ends shut. */
    loft(rings: Ring[], sides: number, look: Look): this {
        const rows = rings.map(({ at: [x, y, z], wide, deep = wide, bone, shade }) =>
            Array.from({ length: sides }, (_, i) => {
                const angle = (i / sides) * TURN;
                return this.vertex([x + Math.sin(angle) * wide, y, z + Math.cos(angle) * deep], bone, look, shade);
            }),
        );
        rows.slice(1).forEach((row, i) => {
            this.join(rows[i], row, true);
        });
        const ends: [Ring, number[], boolean][] = [
            [rings[0], rows[0], true],
            [rings[rings.length - 1], rows[rows.length - 1], false],
        ];
        for (const [ring, rim, up] of ends) this.fan(this.vertex(ring.at, ring.bone, look, ring.shade), rim, up);
        return this;
    }

    /** A ball, or with `edge` a cap that reaches down to an angle (from the crown) that depends on the direction. */
    ball(
        center: Vec3,
        size: Vec3,
        [sides, rows]: [number, number],
        bone: string,
        look: Look,
        edge: (back: number) => number = () => Math.PI,
        shadeOf: (y: number) => number = () => 0,
    ): this {
        const place = (angle: number, down: number): Vec3 => [
            center[0] + Math.sin(angle) * Math.sin(down) * size[0],
            center[1] + Math.cos(down) * size[1],
            center[2] + Math.cos(angle) * Math.sin(down) * size[2],
        ];
        const top = this.vertex(place(0, 0), bone, look);
        let above: number[] = [];
        for (let row = 1; row <= rows; row++) {
            const ring = Array.from({ length: sides }, (_, i) => {
                const angle = (i / sides) * TURN;
                const at = place(angle, (edge((1 - Math.cos(angle)) / 2) * row) / rows);
                return this.vertex(at, bone, look, shadeOf((at[1] - center[1]) / size[1]));
            });
            if (row === 1) this.fan(top, ring, true);
            else this.join(above, ring, true);
            above = ring;
        }
        return this;
    }

    /** A flat oval laid on a ball, lifted a little. */
    spot(
        on: Vec3,
        size: Vec3,
        [x, y]: [number, number],
        [wide, high]: [number, number],
        lift: number,
        bone: string,
        look: Look,
    ) {
        const place = (px: number, py: number): Vec3 => {
            const dx = px / size[0];
            const dy = (py - on[1]) / size[1];
            return [px, py, on[2] + size[2] * Math.sqrt(Math.max(0, 1 - dx * dx - dy * dy)) + lift];
        };
        const rim = Array.from({ length: 8 }, (_, i) => {
            const angle = (i / 8) * TURN;
            return this.vertex(place(x + Math.sin(angle) * wide, y + Math.cos(angle) * high), bone, look);
        });
        const center = this.vertex(place(x, y), bone, look);
        // Reversed, the spot faces +z.
        this.fan(center, rim.reverse(), true);
        return this;
    }

    build(name: string, build: string): Figure {
        return {
            name,
            build,
            positions: Float32Array.from(this.positions),
            normals: normalsOf(this.positions, this.indices),
            indices: Uint16Array.from(this.indices),
            parts: Uint8Array.from(this.parts),
        };
    }
}

/** Normals that make every part look round: each vertex takes the mean of its triangles, the larger the more. */
const normalsOf = (positions: number[], indices: number[]): Float32Array => {
    const normals = new Float32Array(positions.length);
    for (let t = 0; t < indices.length; t += 3) {
        const [a, b, c] = [indices[t] * 3, indices[t + 1] * 3, indices[t + 2] * 3];
        const [ux, uy, uz] = [0, 1, 2].map((i) => positions[b + i] - positions[a + i]);
        const [vx, vy, vz] = [0, 1, 2].map((i) => positions[c + i] - positions[a + i]);
        const normal = [uy * vz - uz * vy, uz * vx - ux * vz, ux * vy - uy * vx];
        for (const corner of [a, b, c]) for (let i = 0; i < 3; i++) normals[corner + i] += normal[i];
    }
    for (let v = 0; v < normals.length; v += 3) {
        const length = Math.hypot(normals[v], normals[v + 1], normals[v + 2]) || 1;
        for (let i = 0; i < 3; i++) normals[v + i] /= length;
    }
    return normals;
};
