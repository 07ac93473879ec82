import { type Affine, type Box, boundsOf } from './affine';
import type { Mesh } from './mesh';

export type Tone = readonly [hue: number, saturation: number, brightness: number];

/** Clip area: an axis-aligned box, and the bits of rotated clips in the mask texture. */
export type Clip = { box: Box | null; mask: number };

/** A mesh with its transform. `isSnapped`: its glyphs are moved to whole pixels. */
export type MeshInstance = { mesh: Mesh; at: Affine; opacity: number; isSnapped: boolean };

export type Batch = {
    kind: number;
    texture: unknown;
    box: Box | null;
    mask: number;
    tone: Tone | null;
    instances: MeshInstance[];
    points: number;
    /** Vertex that index 0 refers to. Set by `Vertices.write`. */
    base: number;
    /** First entry in the index buffer; `count` is the number of entries. Set by `Vertices.write`. */
    from: number;
    count: number;
};

const GRID_CELL_SIZE = 32;
/** Indices have 16 bits. */
const MAX_POINTS = 65536;

const sameBox = (a: Box | null, b: Box | null) =>
    a === b || (a !== null && b !== null && a[0] === b[0] && a[1] === b[1] && a[2] === b[2] && a[3] === b[3]);
const sameTone = (a: Tone | null, b: Tone | null) =>
    a === b || (a !== null && b !== null && a[0] === b[0] && a[1] === b[1] && a[2] === b[2]);

/**
 * Groups meshes into few draw calls without changing what covers what: a mesh never joins a batch that is drawn before
 * something below the mesh. A grid over the screen stores the last batch that painted each part.
 */
export class Batches {
    list: Batch[] = [];
    private grid = new Int16Array(0);
    private columns = 0;

    private width = 0;
    private height = 0;

    start(width: number, height: number) {
        this.width = width;
        this.height = height;
        this.columns = Math.ceil(width / GRID_CELL_SIZE);
        const cells = this.columns * Math.ceil(height / GRID_CELL_SIZE);
        if (this.grid.length !== cells) this.grid = new Int16Array(cells);
        this.grid.fill(-1);
        this.list = [];
    }

    add(mesh: Mesh, at: Affine, opacity: number, isSnapped: boolean, clip: Clip, tone: Tone | null) {
        const bounds = boundsOf(at, mesh.bounds);
        let { box } = clip;
        let x0 = Math.max(bounds[0], box ? box[0] : 0);
        let y0 = Math.max(bounds[1], box ? box[1] : 0);
        let x1 = Math.min(bounds[2], box ? box[2] : this.width);
        let y1 = Math.min(bounds[3], box ? box[3] : this.height);
        if (x0 >= x1 || y0 >= y1) return;
        if (x0 === bounds[0] && y0 === bounds[1] && x1 === bounds[2] && y1 === bounds[3]) box = null;
        const { grid, columns, list } = this;
        x0 = Math.max(0, Math.floor(x0 / GRID_CELL_SIZE));
        y0 = Math.max(0, Math.floor(y0 / GRID_CELL_SIZE));
        x1 = Math.min(columns - 1, Math.floor(x1 / GRID_CELL_SIZE));
        y1 = Math.min(grid.length / columns - 1, Math.floor(y1 / GRID_CELL_SIZE));
        let covered = 0;
        for (let y = y0; y <= y1; y++) {
            const end = y * columns + x1;
            for (let i = y * columns + x0; i <= end; i++) if (grid[i] > covered) covered = grid[i];
        }
        let i = covered;
        while (i < list.length && !this.canJoin(list[i], mesh, box, clip.mask, tone)) i++;
        if (i === list.length) {
            list.push({
                kind: mesh.kind,
                texture: mesh.texture,
                box,
                mask: clip.mask,
                tone,
                instances: [],
                points: 0,
                base: 0,
                from: 0,
                count: 0,
            });
        }
        list[i].instances.push({ mesh, at, opacity, isSnapped });
        list[i].points += mesh.room;
        for (let y = y0; y <= y1; y++) {
            const end = y * columns + x1;
            for (let at = y * columns + x0; at <= end; at++) grid[at] = i;
        }
    }

    private canJoin(batch: Batch, mesh: Mesh, box: Box | null, mask: number, tone: Tone | null) {
        return (
            batch.kind === mesh.kind &&
            batch.texture === mesh.texture &&
            mesh.shadow === null &&
            batch.mask === mask &&
            batch.points + mesh.room <= MAX_POINTS &&
            sameBox(batch.box, box) &&
            sameTone(batch.tone, tone)
        );
    }
}
