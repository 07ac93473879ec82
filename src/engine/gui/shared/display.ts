import { type Affine, type Box, boundsOf, identity, isEmpty, isSquare, overlap, scaleOf, union } from './affine';
import type { Atlas, Shelf } from './atlas';
import { type Batch, Batches, type Clip, type Tone } from './batches';
import { dress } from './dress';
import { tint } from './gradient';
import { IMAGE, Mesh, POINT } from './mesh';
import { type GuiNode, MESH, NOWHERE, paintOrder } from './node';
import { insideOf, reachOf } from './reach';

/** Slanted clips have one bit each in the mask texture; its fourth byte can't tell them apart. */
const MOST_MASKS = 24;

export type Mask = { at: Affine; box: Box };

const OPEN: Clip = { box: null, mask: 0 };

/**
 * Stand for the textures into which layers are drawn before everything else, the last one first: a layer shows those
 * of later textures.
 */
export const SHEETS = [{}, {}, {}];

/** A subtree that fades as one: what lies on top of each other in it doesn't shine through. */
export type Layer = { batches: Batches; box: Box; sheet: number };

/** What is drawn of a tree: kept meshes, each at its place, grouped into few draws. */
export class Display {
    batches = new Batches();
    layers: Layer[] = [];
    /** The layer that is being filled. */
    private inside: Layer | null = null;
    masks: Mask[] = [];
    /** Screen pixels to the unit. */
    scale = 1;
    /** Texts that rest at another scale than their cells get new ones with the next list. */
    unsettled = false;
    width = 0;
    height = 0;
    /** Where on its target it is drawn, and whether turned by a quarter. */
    private corner = { x: 0, y: 0, turned: false };
    private shelves = new Set<Shelf>();

    constructor(private atlas: Atlas) {}

    /** Sets the place on the target, in whole pixels from its lower left corner. */
    show(x: number, y: number, width: number, height: number, turned: boolean) {
        this.corner = { x, y, turned };
        this.width = turned ? height : width;
        this.height = turned ? width : height;
    }

    /** In the order in which they are drawn: layers first. */
    get all(): Batch[] {
        return [...this.layers.flatMap((layer) => layer.batches.list), ...this.batches.list];
    }

    build(root: GuiNode) {
        const shown = this.shelves;
        this.shelves = new Set();
        this.atlas.shown.add(this.shelves);
        this.unsettled = false;
        this.masks = [];
        this.layers = [];
        this.batches.start(this.width, this.height);
        this.walk(root, identity(), 1, OPEN, null);
        this.atlas.shown.delete(shown);
        this.atlas.keep(this.shelves);
    }

    private walk(node: GuiNode, above: Affine, opacity: number, clip: Clip, tone: Tone | null) {
        const reach = reachOf(node);
        if (isEmpty(reach)) return;
        const at = compose(above, node.transform(node.at));
        const bounds = boundsOf(at, reach);
        if (!this.isSeen(bounds, clip)) return;
        const square = isSquare(at);
        if (node.tone) tone = addTone(node.tone, tone);
        this.renew(node, at, square);
        opacity *= node.opacity;
        const fadesAsOne = node.opacity < 1 && (node.kids.length > 0 || node.meshes.length > 1);
        const layer = fadesAsOne && this.openLayer(node.kids.length ? bounds : paintedBy(node, at), clip);
        if (!layer) {
            this.paint(node, at, opacity, square, clip, tone);
            return;
        }
        const { batches, inside } = this;
        this.batches = layer.batches;
        this.inside = layer;
        this.paint(node, at, 1, square, clip, tone);
        this.batches = batches;
        this.inside = inside;
        batches.add(this.pictureOf(layer), identity(), opacity, false, OPEN, null);
    }

    /** Layers that share a texture must lie apart. Without room in any of them the parts fade one by one. */
    private openLayer(bounds: Box, clip: Clip): Layer | undefined {
        const screen: Box = [0, 0, this.width, this.height];
        const [l, t, r, b] = overlap(bounds, clip.box ?? screen);
        const box = overlap([Math.floor(l), Math.floor(t), Math.ceil(r), Math.ceil(b)], screen);
        const isFree = (sheet: number) =>
            !this.layers.some((layer) => layer.sheet === sheet && !isEmpty(overlap(layer.box, box)));
        let sheet = this.inside ? this.inside.sheet + 1 : 0;
        while (sheet < SHEETS.length && !isFree(sheet)) sheet++;
        if (sheet === SHEETS.length) return undefined;
        const layer = { batches: new Batches(), box, sheet };
        layer.batches.start(this.width, this.height);
        this.layers.push(layer);
        return layer;
    }

    /** A mesh that shows a layer where it was drawn. */
    private pictureOf({ box, sheet }: Layer): Mesh {
        const { x, y, turned } = this.corner;
        const [w, h] = [this.width, this.height];
        const [width, height] = turned ? [x + h, y + w] : [x + w, y + h];
        const mesh = new Mesh(IMAGE, SHEETS[sheet], box);
        mesh.quad(...box);
        for (let i = 0; i < mesh.points.length; i += POINT) {
            const [px, py] = [mesh.points[i], mesh.points[i + 1]];
            mesh.points[i + 2] = (turned ? x + h - py : x + px) / width;
            mesh.points[i + 3] = (turned ? y + w - px : y + h - py) / height;
        }
        tint(mesh, 0xffffffff, 0, 0);
        return mesh;
    }

    private paint(node: GuiNode, at: Affine, opacity: number, square: boolean, clip: Clip, tone: Tone | null) {
        this.place(node, at, opacity, square, clip, tone);
        if (!node.kids.length) return;
        const inner = node.clipped ? this.narrow(clip, at, insideOf(node), square) : clip;
        for (const kid of paintOrder(node)) this.walk(kid, at, opacity, inner, tone);
    }

    private isSeen(bounds: Box, { box }: Clip) {
        const right = box ? box[2] : this.width;
        const bottom = box ? box[3] : this.height;
        return (
            bounds[0] < right && bounds[1] < bottom && bounds[2] > (box ? box[0] : 0) && bounds[3] > (box ? box[1] : 0)
        );
    }

    private place(node: GuiNode, at: Affine, opacity: number, square: boolean, clip: Clip, tone: Tone | null) {
        if (!node.meshes.length) return;
        const resting = square && at.b === 0 && at.a > 0 && Math.abs(at.a - at.d) < 1e-6;
        const box = resting && Math.abs(at.a - this.scale) < 1e-6 ? snap(node) : at;
        for (const mesh of node.meshes) {
            const crisp = resting && Math.abs(at.a - mesh.cellScale) < 1e-3;
            this.batches.add(mesh, mesh.cellScale ? at : box, opacity, crisp, clip, tone);
        }
        for (const shelf of node.shelves) this.shelves.add(shelf);
    }

    /** Makes a node's meshes again where something changed that they show. */
    private renew(node: GuiNode, at: Affine, square: boolean) {
        const slanted = !square;
        let again = (node.stale & MESH) !== 0 || node.slanted !== slanted;
        if (node.text) {
            const scale = scaleOf(at);
            node.cellScale ||= this.scale;
            if (Math.abs(scale - node.cellScale) > 1e-3 && scale > 0) {
                // while it grows or shrinks its glyphs are stretched; at rest it gets its own
                if (Math.abs(scale - node.seenScale) < 1e-6) {
                    node.cellScale = scale;
                    again = true;
                } else this.unsettled = true;
            }
            node.seenScale = scale;
            again ||= node.glyphEpoch !== this.atlas.epoch;
        }
        node.stale = 0;
        if (!again) return;
        node.slanted = slanted;
        node.glyphEpoch = this.atlas.epoch;
        node.meshes = dress(node, this.scale, this.atlas);
    }

    /** Upright clips stay boxes in whole pixels, so pictures and texts end on the same line; others need the mask. */
    private narrow(clip: Clip, at: Affine, inside: Box, square: boolean): Clip {
        const bounds = boundsOf(at, inside).map(Math.round) as Box;
        const cut = clip.box ? overlap(clip.box, bounds) : bounds;
        if (square || this.masks.length === MOST_MASKS) return { box: cut, mask: clip.mask };
        this.masks.push({ at, box: inside });
        return { box: cut, mask: clip.mask | (1 << (this.masks.length - 1)) };
    }
}

/** What a single node paints is known by now, and less than what it might. */
const paintedBy = (node: GuiNode, at: Affine): Box =>
    boundsOf(at, node.meshes.map((mesh) => mesh.bounds).reduce(union, NOWHERE));

const addTone = (a: Tone, b: Tone | null): Tone => (b ? [a[0] + b[0], a[1] + b[1], a[2] + b[2]] : a);

function compose(m: Affine, n: Affine): Affine {
    const { a, b, c, d, e, f } = n;
    n.a = m.a * a + m.c * b;
    n.b = m.b * a + m.d * b;
    n.c = m.a * c + m.c * d;
    n.d = m.b * c + m.d * d;
    n.e = m.a * e + m.c * f + m.e;
    n.f = m.b * e + m.d * f + m.f;
    return n;
}

/** Moves a resting box's edges to whole pixels: neighbours then meet without a seam. */
function snap({ at, width, height, snapped }: GuiNode): Affine {
    if (!width || !height) return at;
    snapped.e = Math.round(at.e);
    snapped.f = Math.round(at.f);
    snapped.a = (Math.round(at.e + at.a * width) - snapped.e) / width || at.a;
    snapped.d = (Math.round(at.f + at.d * height) - snapped.f) / height || at.d;
    return snapped;
}
