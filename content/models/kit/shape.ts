import { type Colour, type Paint, rgb, tone } from './colour';
import { add, clamp, cross, dot, length, radians, rotate, sub, unit, type Vec } from './vector';

/** What lights a vertex. The numbers equal those of the shader's `LitBy`. */
export const Lit = { outdoors: 0, indoors: 1, byItself: 2, highPane: 3, lowPane: 4 } as const;

/**
 * Triangles with a colour, a normal and further attributes at every vertex. All transforms change the shape itself and
 * return it, so that a part reads as one line: `box(1, 0.1, 0.7, 0.03, P.deskTop).move(0, 0.7, 0)`. Vectors are
 * replaced and never changed, because shapes share them.
 */
export class Shape {
    positions: Vec[] = [];
    normals: Vec[] = [];
    colours: Vec[] = [];
    /** Share of the baked shade that a vertex takes, from 0 to 1. */
    shades: number[] = [];
    lits: number[] = [];
    /** Only used by transparent materials. */
    opacities: number[] = [];
    /** Number of the vertex's group, such as its bone. */
    parts: number[] = [];
    triangles: number[] = [];

    vertex(position: Vec, normal: Vec, paint: Paint): number {
        this.positions.push(position);
        this.normals.push(normal);
        this.colours.push(rgb(typeof paint === 'function' ? paint(position, normal) : paint));
        this.shades.push(1);
        this.lits.push(Lit.outdoors);
        this.opacities.push(1);
        this.parts.push(0);
        return this.positions.length - 1;
    }

    /**
     * Adds a triangle that faces where its normals point, whatever the order of the corners. Omits triangles without
     * area.
     */
    triangle(a: number, b: number, c: number): void {
        const p = this.positions;
        const face = cross(sub(p[b], p[a]), sub(p[c], p[a]));
        if (length(face) < 1e-10) return;
        const outward = add(add(this.normals[a], this.normals[b]), this.normals[c]);
        if (dot(face, outward) >= 0) this.triangles.push(a, b, c);
        else this.triangles.push(a, c, b);
    }

    quad(a: number, b: number, c: number, d: number): void {
        this.triangle(a, b, c);
        this.triangle(a, c, d);
    }

    /** Adds quads between rows of vertices. */
    sheet(rows: number[][], closed = false): this {
        for (let i = 0; i + 1 < rows.length; i++) {
            const [near, far] = [rows[i], rows[i + 1]];
            const last = closed ? near.length : near.length - 1;
            for (let j = 0; j < last; j++) {
                const k = (j + 1) % near.length;
                this.quad(near[j], near[k], far[k], far[j]);
            }
        }
        return this;
    }

    add(...shapes: Shape[]): this {
        for (const shape of shapes) {
            const first = this.positions.length;
            for (let i = 0; i < shape.positions.length; i++) {
                this.positions.push(shape.positions[i]);
                this.normals.push(shape.normals[i]);
                this.colours.push(shape.colours[i]);
                this.shades.push(shape.shades[i]);
                this.lits.push(shape.lits[i]);
                this.opacities.push(shape.opacities[i]);
                this.parts.push(shape.parts[i]);
            }
            for (const i of shape.triangles) this.triangles.push(i + first);
        }
        return this;
    }

    copy(): Shape {
        return new Shape().add(this);
    }

    move(x: number, y: number, z: number): this {
        this.positions = this.positions.map((p) => [p[0] + x, p[1] + y, p[2] + z]);
        return this;
    }

    /** Degrees about x, y and z; see `rotate` for their order. */
    turn(x: number, y: number, z = 0): this {
        this.positions = this.positions.map((p) => rotate(p, x, y, z));
        this.normals = this.normals.map((n) => rotate(n, x, y, z));
        return this;
    }

    scale(x: number, y = x, z = x): this {
        this.positions = this.positions.map((p) => [p[0] * x, p[1] * y, p[2] * z]);
        this.normals = this.normals.map((n) => unit([n[0] / x, n[1] / y, n[2] / z]));
        return x * y * z < 0 ? this.flip() : this;
    }

    /** Moves each vertex to `change(position)` and recalculates the normals. */
    warp(change: (position: Vec) => Vec, crease = 180): this {
        this.positions = this.positions.map(change);
        return this.smoothNormals(crease);
    }

    flip(): this {
        const t = this.triangles;
        for (let i = 0; i < t.length; i += 3) [t[i + 1], t[i + 2]] = [t[i + 2], t[i + 1]];
        return this;
    }

    /** Adds the back of every triangle, for thin things such as leaves. `darker` scales the colours of the back. */
    bothSides(darker = 0.82): this {
        const back = this.copy().flip();
        back.normals = back.normals.map((n) => [-n[0], -n[1], -n[2]]);
        return this.add(back.paint((_p, _n, colour) => tone(colour, darker)));
    }

    /**
     * Recalculates each normal from the faces that touch its position, except faces at more than `crease` degrees from
     * the old normal.
     */
    smoothNormals(crease = 180): this {
        const key = (p: Vec) => `${Math.round(p[0] * 2e4)},${Math.round(p[1] * 2e4)},${Math.round(p[2] * 2e4)}`;
        const faces = new Map<string, Vec[]>();
        const { positions: p, triangles: t } = this;
        for (let i = 0; i < t.length; i += 3) {
            const face = cross(sub(p[t[i + 1]], p[t[i]]), sub(p[t[i + 2]], p[t[i]]));
            for (const corner of [t[i], t[i + 1], t[i + 2]]) {
                const place = key(p[corner]);
                const list = faces.get(place);
                if (list) list.push(face);
                else faces.set(place, [face]);
            }
        }
        const limit = Math.cos(radians(crease));
        this.normals = this.normals.map((old, i) => {
            const near = (faces.get(key(p[i])) ?? []).filter((f) => crease >= 180 || dot(unit(f), old) > limit);
            const sum = near.reduce(add, [0, 0, 0]);
            return length(sum) < 1e-12 ? old : unit(sum);
        });
        return this;
    }

    paint(paint: (position: Vec, normal: Vec, colour: Vec) => Colour): this {
        this.colours = this.colours.map((c, i) => rgb(paint(this.positions[i], this.normals[i], c)));
        return this;
    }

    /** Makes the colours darker or lighter by height, from `toneLow` at `low` to `toneHigh` at `high`. */
    fade(low: number, high: number, toneLow: number, toneHigh: number): this {
        return this.paint((p, _n, c) => tone(c, toneLow + (toneHigh - toneLow) * clamp((p[1] - low) / (high - low))));
    }

    shade(amount: number): this {
        this.shades.fill(amount);
        return this;
    }

    /** Makes the shape ignore the scene's lights and the baked shade, as screens and lamp globes do. */
    shine(lit: number = Lit.byItself): this {
        this.lits.fill(lit);
        return this.shade(0);
    }

    part(number: number): this {
        this.parts.fill(number);
        return this;
    }
}

export const join = (...shapes: Shape[]): Shape => new Shape().add(...shapes);
