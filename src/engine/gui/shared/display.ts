import {
    type Affine,
    type Box,
    boundsOf,
    identity,
    intersection,
    isAxisAligned,
    isEmpty,
    scaleOf,
    union,
} from './affine';
import type { Atlas, Shelf } from './atlas';
import { type Batch, Batches, type Clip, type Tone } from './batches';
import { tint } from './gradient';
import { IMAGE, Mesh, NUMBERS_PER_POINT } from './mesh';
import { EMPTY_BOX, type GuiNode, MESH, paintOrder } from './node';
import { buildMeshes } from './node_meshes';
import { innerBoxOf, paintBoundsOf } from './paint_bounds';

/** Each rotated clip has one bit in red, green or blue of the mask texture. The shader always writes 1 to alpha. */
const MAX_MASKS = 24;

export type Mask = { at: Affine; box: Box };

const NO_CLIP: Clip = { box: null, mask: 0 };

/**
 * Placeholders for the textures of layers. The painter fills them before it draws the screen, the last one first, since
 * a layer can contain layers from later textures.
 */
export const LAYER_TEXTURES = [{}, {}, {}];

/** A translucent subtree. Drawn to a texture first, so that overlapping nodes in it don't show through each other. */
export type Layer = { batches: Batches; box: Box; sheet: number };

/** Display list of a surface: cached meshes with their transforms, grouped into few draw calls. */
export class Display {
    batches = new Batches();
    layers: Layer[] = [];
    private currentLayer: Layer | null = null;
    masks: Mask[] = [];
    /** Screen pixels per unit. */
    scale = 1;
    /** Set while a text's glyphs are stretched to a new scale. Forces another `build`, which may make new glyphs. */
    needsRebuild = false;
    width = 0;
    height = 0;
    /** Lower left corner of the viewport on the render target, in pixels. `turned`: rotated by 90 degrees. */
    private corner = { x: 0, y: 0, turned: false };
    private shelves = new Set<Shelf>();

    constructor(private atlas: Atlas) {}

    /** Sets the viewport in pixels, from the render target's lower left corner. `turned`: rotated by 90 degrees. */
    show(x: number, y: number, width: number, height: number, turned: boolean) {
        this.corner = { x, y, turned };
        this.width = turned ? height : width;
        this.height = turned ? width : height;
    }

    /** All batches, those of layers first. */
    get all(): Batch[] {
        return [...this.layers.flatMap((layer) => layer.batches.list), ...this.batches.list];
    }

    build(root: GuiNode) {
        const shown = this.shelves;
        this.shelves = new Set();
        this.atlas.shown.add(this.shelves);
        this.needsRebuild = false;
        this.masks = [];
        this.layers = [];
        this.batches.start(this.width, this.height);
        this.walk(root, identity(), 1, NO_CLIP, null);
        this.atlas.shown.delete(shown);
        this.atlas.markUsed(this.shelves);
    }

    private walk(node: GuiNode, above: Affine, opacity: number, clip: Clip, tone: Tone | null) {
        const localBounds = paintBoundsOf(node);
        if (isEmpty(localBounds)) return;
        const at = compose(above, node.transform(node.at));
        const bounds = boundsOf(at, localBounds);
        if (!this.isSeen(bounds, clip)) return;
        const isAligned = isAxisAligned(at);
        if (node.tone) tone = addTone(node.tone, tone);
        this.updateMeshes(node, at, isAligned);
        opacity *= node.opacity;
        const fadesAsOne = node.opacity < 1 && (node.kids.length > 0 || node.meshes.length > 1);
        const layer = fadesAsOne && this.openLayer(node.kids.length ? bounds : paintedBy(node, at), clip);
        if (!layer) {
            this.paint(node, at, opacity, isAligned, clip, tone);
            return;
        }
        const { batches, currentLayer } = this;
        this.batches = layer.batches;
        this.currentLayer = layer;
        this.paint(node, at, 1, isAligned, clip, tone);
        this.batches = batches;
        this.currentLayer = currentLayer;
        batches.add(this.layerMesh(layer), identity(), opacity, false, NO_CLIP, null);
    }

    /**
     * Adds a layer to the first texture in which it overlaps no other layer. A layer inside another one needs a later
     * texture. Returns undefined if there is none: the nodes are then faded one by one.
     */
    private openLayer(bounds: Box, clip: Clip): Layer | undefined {
        const screen: Box = [0, 0, this.width, this.height];
        const [l, t, r, b] = intersection(bounds, clip.box ?? screen);
        const box = intersection([Math.floor(l), Math.floor(t), Math.ceil(r), Math.ceil(b)], screen);
        const isFree = (sheet: number) =>
            !this.layers.some((layer) => layer.sheet === sheet && !isEmpty(intersection(layer.box, box)));
        let sheet = this.currentLayer ? this.currentLayer.sheet + 1 : 0;
        while (sheet < LAYER_TEXTURES.length && !isFree(sheet)) sheet++;
        if (sheet === LAYER_TEXTURES.length) return undefined;
        const layer = { batches: new Batches(), box, sheet };
        layer.batches.start(this.width, this.height);
        this.layers.push(layer);
        return layer;
    }

    /** Creates the mesh that draws a layer from its texture. */
    private layerMesh({ box, sheet }: Layer): Mesh {
        const { x, y, turned } = this.corner;
        const [w, h] = [this.width, this.height];
        const [width, height] = turned ? [x + h, y + w] : [x + w, y + h];
        const mesh = new Mesh(IMAGE, LAYER_TEXTURES[sheet], box);
        mesh.quad(...box);
        for (let i = 0; i < mesh.points.length; i += NUMBERS_PER_POINT) {
            const [px, py] = [mesh.points[i], mesh.points[i + 1]];
            mesh.points[i + 2] = (turned ? x + h - py : x + px) / width;
            mesh.points[i + 3] = (turned ? y + w - px : y + h - py) / height;
        }
        tint(mesh, 0xffffffff, 0, 0);
        return mesh;
    }

    private paint(node: GuiNode, at: Affine, opacity: number, isAligned: boolean, clip: Clip, tone: Tone | null) {
        this.addMeshes(node, at, opacity, isAligned, clip, tone);
        if (!node.kids.length) return;
        const inner = node.clipped ? this.intersectClip(clip, at, innerBoxOf(node), isAligned) : clip;
        for (const kid of paintOrder(node)) this.walk(kid, at, opacity, inner, tone);
    }

    private isSeen(bounds: Box, { box }: Clip) {
        const right = box ? box[2] : this.width;
        const bottom = box ? box[3] : this.height;
        return (
            bounds[0] < right && bounds[1] < bottom && bounds[2] > (box ? box[0] : 0) && bounds[3] > (box ? box[1] : 0)
        );
    }

    private addMeshes(node: GuiNode, at: Affine, opacity: number, isAligned: boolean, clip: Clip, tone: Tone | null) {
        if (!node.meshes.length) return;
        const canSnap = isAligned && at.b === 0 && at.a > 0 && Math.abs(at.a - at.d) < 1e-6;
        const box = canSnap && Math.abs(at.a - this.scale) < 1e-6 ? snap(node) : at;
        for (const mesh of node.meshes) {
            const isSnapped = canSnap && Math.abs(at.a - mesh.cellScale) < 1e-3;
            this.batches.add(mesh, mesh.cellScale ? at : box, opacity, isSnapped, clip, tone);
        }
        for (const shelf of node.shelves) this.shelves.add(shelf);
    }

    /** Rebuilds the meshes of a node if they are stale. */
    private updateMeshes(node: GuiNode, at: Affine, isAligned: boolean) {
        const slanted = !isAligned;
        let isStale = (node.stale & MESH) !== 0 || node.slanted !== slanted;
        if (node.text) {
            const scale = scaleOf(at);
            node.cellScale ||= this.scale;
            if (Math.abs(scale - node.cellScale) > 1e-3 && scale > 0) {
                // while the scale changes, the glyphs are stretched; afterwards new ones are made
                if (Math.abs(scale - node.seenScale) < 1e-6) {
                    node.cellScale = scale;
                    isStale = true;
                } else this.needsRebuild = true;
            }
            node.seenScale = scale;
            isStale ||= node.glyphEpoch !== this.atlas.epoch;
        }
        node.stale = 0;
        if (!isStale) return;
        node.slanted = slanted;
        node.glyphEpoch = this.atlas.epoch;
        node.meshes = buildMeshes(node, this.scale, this.atlas);
    }

    /** Rounds the clip to whole pixels, as `snap` does with boxes. A rotated clip also gets a mask, if one is free. */
    private intersectClip(clip: Clip, at: Affine, inside: Box, isAligned: boolean): Clip {
        const bounds = boundsOf(at, inside).map(Math.round) as Box;
        const cut = clip.box ? intersection(clip.box, bounds) : bounds;
        if (isAligned || this.masks.length === MAX_MASKS) return { box: cut, mask: clip.mask };
        this.masks.push({ at, box: inside });
        return { box: cut, mask: clip.mask | (1 << (this.masks.length - 1)) };
    }
}

/** Bounds of the node's own meshes; `paintBoundsOf` is only an upper limit. */
const paintedBy = (node: GuiNode, at: Affine): Box =>
    boundsOf(at, node.meshes.map((mesh) => mesh.bounds).reduce(union, EMPTY_BOX));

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

/** Rounds the edges of an unrotated box to whole pixels, so that there is no gap between neighbours. */
function snap({ at, width, height, snapped }: GuiNode): Affine {
    if (!width || !height) return at;
    snapped.e = Math.round(at.e);
    snapped.f = Math.round(at.f);
    snapped.a = (Math.round(at.e + at.a * width) - snapped.e) / width || at.a;
    snapped.d = (Math.round(at.f + at.d * height) - snapped.f) / height || at.d;
    return snapped;
}
