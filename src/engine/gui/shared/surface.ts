import { type Affine, type Box, boundsOf, identity, isEmpty, isSquare, overlap, scaleOf } from './affine';
import type { Atlas, Shelf } from './atlas';
import { Batches, type Clip, type Tone } from './batches';
import type { Classes } from './classes';
import { dress } from './dress';
import { borderEdges } from './flex';
import type { Fonts } from './fonts';
import { detach, GuiNode, type Kind, LAYOUT, MESH, MOVE, PLACE, paintOrder } from './node';
import type { Picture } from './picture';
import { insideOf, reachOf } from './reach';
import { Text } from './text';
import { Vertices } from './vertices';

export interface Pictures {
    /** The picture if it is there; if not, it is asked for. */
    get(source: string): Picture | undefined;
    /** A node shows `source` from now on, and `before` no longer. Either may be empty. */
    hold(source: string, before: string): void;
    /** Rises when a picture has arrived. */
    readonly epoch: number;
}

/** Slanted clips have one bit each in the mask texture; its fourth byte can't tell them apart. */
const MOST_MASKS = 24;

export type Mask = { at: Affine; box: Box };

const OPEN: Clip = { box: null, mask: 0 };

/** One tree of nodes with its layout and what is drawn of it. */
export class Surface {
    nodes: (GuiNode | undefined)[] = [undefined];
    readonly root: GuiNode;
    stale = LAYOUT | MESH | PLACE;
    /** Nodes whose transform was written since the last list. */
    readonly movers = new Set<GuiNode>();
    readonly batches = new Batches();
    readonly vertices = new Vertices();
    masks: Mask[] = [];
    /** Rises with every new list: the painter then sends the vertices again. */
    revision = 0;
    pixelWidth = 0;
    pixelHeight = 0;
    /** Screen pixels to the unit. */
    scale = 1;
    private shelves = new Set<Shelf>();
    private fontEpoch = 0;
    private pictureEpoch = 0;
    /** Texts that rest at another scale than their cells get new ones with the next list. */
    private unsettled = false;

    constructor(
        public width: number,
        public height: number,
        readonly fonts: Fonts,
        readonly classes: Classes,
        readonly pictures: Pictures,
        readonly atlas: Atlas,
    ) {
        this.root = this.create('box');
        this.resize(width, height);
    }

    resize(width: number, height: number) {
        this.width = width;
        this.height = height;
        this.root.flex.setWidth(width);
        this.root.flex.setHeight(height);
        this.stale |= LAYOUT | PLACE;
    }

    /** Sets the size on the screen, in whole pixels. */
    show(width: number, height: number) {
        this.pixelWidth = width;
        this.pixelHeight = height;
        this.stale |= PLACE;
    }

    create(kind: Kind): GuiNode {
        const node = new GuiNode(this, this.nodes.length, kind);
        this.nodes.push(node);
        if (kind === 'text') {
            const text = new Text(this.fonts);
            node.text = text;
            node.flex.setMeasureFunc((width, mode) => measureText(text, width, mode));
        } else if (kind === 'image') {
            node.flex.setMeasureFunc((width, mode) => measurePicture(node, width, mode));
        }
        this.classes.start(node);
        return node;
    }

    /** Frees a node and all below it, and gives their ids; these are never used again. */
    destroy(node: GuiNode): number[] {
        if (node === this.root) return [];
        detach(node);
        const gone: number[] = [];
        const free = (one: GuiNode) => {
            for (const kid of one.kids) {
                one.flex.removeChild(kid.flex);
                free(kid);
            }
            this.pictures.hold('', one.source);
            this.pictures.hold('', one.frame);
            one.flex.free();
            this.nodes[one.id] = undefined;
            gone.push(one.id);
        };
        free(node);
        return gone;
    }

    setText(node: GuiNode, content: string) {
        const { text } = node;
        if (!text || text.content === content) return;
        const before = text.content ? text.naturalWidth : -1;
        const lines = text.lineCount;
        text.content = content;
        text.reset();
        node.touch(MESH);
        // a counter whose digits take as much room as before needs no layout
        if (lines === 1 && text.naturalWidth === before && text.lineCount === 1) return;
        node.flex.markDirty();
        node.touch(LAYOUT);
    }

    layout() {
        this.notice();
        if (!(this.stale & LAYOUT)) return;
        this.root.flex.calculateLayout(this.width, this.height);
        this.take(this.root);
        this.stale &= ~LAYOUT;
        this.stale |= PLACE;
    }

    /** Reads back what can have changed. Every question to the layout library costs more than all of this. */
    private take(node: GuiNode) {
        const { flex } = node;
        const x = flex.getComputedLeft();
        const y = flex.getComputedTop();
        const width = flex.getComputedWidth();
        const height = flex.getComputedHeight();
        if (x !== node.x || y !== node.y) {
            node.x = x;
            node.y = y;
            node.spread();
        }
        const resized = width !== node.width || height !== node.height;
        if (resized) {
            node.width = width;
            node.height = height;
            node.stale |= MESH;
            node.spread();
        } else if (node.settled) return;
        const restyled = (node.stale & LAYOUT) !== 0;
        node.stale &= ~LAYOUT;
        node.settled = true;
        if (node.text) {
            borderEdges.forEach((edge, i) => {
                node.insets[i] = flex.getComputedPadding(edge) + flex.getComputedBorder(edge);
            });
        }
        // siblings don't push an absolute node about
        for (const kid of node.kids) if (resized || restyled || !kid.settled || !kid.absolute) this.take(kid);
    }

    /** Fonts and pictures come when they please: what waited for them is stale then. */
    private notice() {
        if (this.fontEpoch !== this.fonts.epoch) {
            this.fontEpoch = this.fonts.epoch;
            for (const node of this.nodes) {
                if (!node?.text) continue;
                node.flex.markDirty();
                node.touch(LAYOUT | MESH);
            }
        }
        if (this.pictureEpoch !== this.pictures.epoch) {
            this.pictureEpoch = this.pictures.epoch;
            for (const node of this.nodes) {
                if (!node?.waiting) continue;
                if (node.kind === 'image') node.flex.markDirty();
                node.touch(node.kind === 'image' ? LAYOUT | MESH : MESH);
            }
        }
    }

    /** Brings everything up to date; true when something is to be drawn that wasn't before. */
    update(): boolean {
        this.layout();
        this.settleMoves();
        if (!this.stale && !this.unsettled) return false;
        this.unsettled = false;
        const shown = this.shelves;
        this.shelves = new Set();
        this.atlas.shown.add(this.shelves);
        this.masks = [];
        this.rescale(Math.abs(this.root.scaleX) || 1);
        this.batches.start(this.pixelWidth, this.pixelHeight);
        this.walk(this.root, identity(), 1, OPEN, null);
        this.vertices.write(this.batches.list);
        this.atlas.shown.delete(shown);
        this.atlas.keep(this.shelves);
        this.stale = 0;
        this.revision++;
        return true;
    }

    private settleMoves() {
        if (!(this.stale & MOVE)) return;
        this.stale &= ~MOVE;
        for (const node of this.movers) if (node.hasMoved()) this.stale |= PLACE;
        this.movers.clear();
    }

    /** Soft edges and glyphs are made for one number of pixels to the unit. */
    private rescale(scale: number) {
        if (scale === this.scale) return;
        this.scale = scale;
        for (const node of this.nodes) {
            if (!node) continue;
            node.stale |= MESH;
            node.cellScale = 0;
            node.reachKnown = false;
        }
    }

    private walk(node: GuiNode, above: Affine, opacity: number, clip: Clip, tone: Tone | null) {
        opacity *= node.opacity;
        const reach = reachOf(node);
        if (isEmpty(reach)) return;
        const at = compose(above, node.transform());
        if (!this.isSeen(boundsOf(at, reach), clip)) return;
        const square = isSquare(at);
        if (node.tone) tone = addTone(node.tone, tone);
        this.renew(node, at, square);
        this.place(node, at, opacity, square, clip, tone);
        if (!node.kids.length) return;
        const inner = node.clipped ? this.narrow(clip, at, insideOf(node), square) : clip;
        for (const kid of paintOrder(node)) this.walk(kid, at, opacity, inner, tone);
    }

    private isSeen(bounds: Box, { box }: Clip) {
        const right = box ? box[2] : this.pixelWidth;
        const bottom = box ? box[3] : this.pixelHeight;
        return (
            bounds[0] < right && bounds[1] < bottom && bounds[2] > (box ? box[0] : 0) && bounds[3] > (box ? box[1] : 0)
        );
    }

    private place(node: GuiNode, at: Affine, opacity: number, square: boolean, clip: Clip, tone: Tone | null) {
        if (!node.meshes.length) return;
        const resting = square && at.b === 0 && at.a > 0 && Math.abs(at.a - at.d) < 1e-6;
        const box = resting && Math.abs(at.a - this.scale) < 1e-6 ? snapped(at, node.width, node.height) : at;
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
function snapped(at: Affine, width: number, height: number): Affine {
    if (!width || !height) return at;
    const e = Math.round(at.e);
    const f = Math.round(at.f);
    const a = (Math.round(at.e + at.a * width) - e) / width;
    const d = (Math.round(at.f + at.d * height) - f) / height;
    return { a: a || at.a, b: 0, c: 0, d: d || at.d, e, f };
}

const EXACTLY = 1;

function measureText(text: Text, room: number, mode: number) {
    const lines = text.breakInto(mode === 0 || Number.isNaN(room) ? Number.POSITIVE_INFINITY : room);
    const width = lines.reduce((most, line) => Math.max(most, line.width), 0);
    return { width: mode === EXACTLY ? room : width, height: text.content ? lines.length * text.line : 0 };
}

/** A picture without a given size has its own. */
function measurePicture(node: GuiNode, room: number, mode: number) {
    const picture = node.source ? node.surface.pictures.get(node.source) : undefined;
    if (!picture) {
        node.waiting = node.source !== '';
        return { width: mode === EXACTLY ? room : 0, height: 0 };
    }
    const width = picture.width * (node.clip[2] - node.clip[0]);
    const height = picture.height * (node.clip[3] - node.clip[1]);
    return mode === EXACTLY ? { width: room, height: width ? (height * room) / width : 0 } : { width, height };
}
