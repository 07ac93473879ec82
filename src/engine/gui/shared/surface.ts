import type { Atlas } from './atlas';
import type { Classes } from './classes';
import { Display } from './display';
import { borderEdges } from './flex';
import type { Fonts } from './fonts';
import { keepsLayout, measurePicture, measureText } from './measure';
import { detach, GuiNode, type Kind, LAYOUT, MESH, MOVE, PLACE } from './node';
import type { Picture } from './picture';
import { measureAgain } from './props';
import { relayoutBoundaryOf } from './relayout_boundary';
import { Text } from './text';
import { Vertices } from './vertices';

export interface Pictures {
    /** Returns a node's picture if it is loaded; otherwise loads it in the background. */
    get(source: string): Picture | undefined;
    /** Called when a node shows `source` instead of `before`. Either is empty if there is no picture. */
    hold(source: string, before: string): void;
    /** Incremented whenever a picture has been loaded. */
    readonly epoch: number;
}

/** A tree of GUI nodes with its layout, display list and vertices. */
export class Surface {
    nodes: (GuiNode | undefined)[] = [undefined];
    readonly root: GuiNode;
    stale = LAYOUT | MESH | PLACE;
    /** Nodes whose transform was written since the last `update`. */
    readonly movedNodes = new Set<GuiNode>();
    /** Nodes whose limits, paddings or margins are, or once were, in percent of the parent's size. */
    readonly percentNodes = new Set<GuiNode>();
    /**
     * Relayout boundary (`relayoutBoundaryOf`) around texts that need a layout. Only this box is laid out, unless
     * anything else needs a layout.
     */
    private relayoutBoundary: GuiNode | undefined;
    readonly display: Display;
    readonly vertices = new Vertices();
    /** Incremented by each `update` with changes. The painter then uploads the vertices again. */
    revision = 0;
    private fontEpoch = 0;
    private pictureEpoch = 0;

    constructor(
        public width: number,
        public height: number,
        readonly fonts: Fonts,
        readonly classes: Classes,
        readonly pictures: Pictures,
        atlas: Atlas,
    ) {
        this.display = new Display(atlas);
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

    /** Sets the viewport in pixels, from the render target's lower left corner. `turned`: rotated by 90 degrees. */
    show(x: number, y: number, width: number, height: number, turned: boolean) {
        this.display.show(x, y, width, height, turned);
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

    /** Frees a node and its descendants, and returns them. The root can't be freed. Ids are never reused. */
    destroy(node: GuiNode): GuiNode[] {
        if (node === this.root) return [];
        detach(node);
        const removed: GuiNode[] = [];
        const free = (one: GuiNode) => {
            for (const kid of one.kids) {
                one.flex.removeChild(kid.flex);
                free(kid);
            }
            this.pictures.hold('', one.source);
            this.pictures.hold('', one.frame);
            one.flex.free();
            this.percentNodes.delete(one);
            this.nodes[one.id] = undefined;
            removed.push(one);
        };
        free(node);
        return removed;
    }

    setText(node: GuiNode, content: string) {
        const { text } = node;
        if (!text || text.content === content) return;
        if (!node.settled) {
            text.content = content;
            text.reset();
            node.flex.markDirty();
            node.invalidate(MESH | LAYOUT);
            return;
        }
        const keeps = keepsLayout(node, content);
        node.invalidate(MESH);
        if (!keeps) this.relayout(node);
    }

    /** Requests a layout after a text change: only of the text's relayout boundary, if possible. */
    private relayout(node: GuiNode) {
        const boundary = this.stale & LAYOUT || this.percentNodes.size ? undefined : relayoutBoundaryOf(node);
        if (!boundary || (this.relayoutBoundary && this.relayoutBoundary !== boundary)) {
            node.invalidate(LAYOUT);
            return;
        }
        this.relayoutBoundary = boundary;
        for (let up = node; up !== boundary; up = up.parent!) up.settled = false;
    }

    layout() {
        this.checkLoaded();
        const { relayoutBoundary } = this;
        this.relayoutBoundary = undefined;
        if (!(this.stale & LAYOUT)) {
            if (relayoutBoundary && this.nodes[relayoutBoundary.id]) this.layoutInside(relayoutBoundary);
            return;
        }
        relayoutBoundary?.invalidate(LAYOUT);
        for (const node of this.percentNodes) measureAgain(node);
        this.root.flex.calculateLayout(this.width, this.height);
        this.readLayout(this.root);
        this.stale &= ~LAYOUT;
        this.stale |= PLACE;
    }

    /**
     * Lays out `boundary` as a root, which resets its position in the layout library. Its ancestors stay dirty there,
     * so the next full layout corrects the position before it is read.
     */
    private layoutInside(boundary: GuiNode) {
        boundary.flex.calculateLayout(boundary.width, boundary.height);
        this.readChangedKids(boundary);
        this.stale |= PLACE;
    }

    /**
     * Reads the layout of a node and of all descendants that can have changed. Returns whether siblings may have moved.
     * Skips as many nodes as possible, since calls of the layout library are slow.
     */
    private readLayout(node: GuiNode): boolean {
        const { flex, parent } = node;
        const x = flex.getComputedLeft();
        const y = flex.getComputedTop();
        // NaN if the node was never laid out
        const width = flex.getComputedWidth() || 0;
        const height = flex.getComputedHeight() || 0;
        const moved = x !== node.x || y !== node.y;
        const resized = width !== node.width || height !== node.height;
        if (moved || resized) {
            node.x = x;
            node.y = y;
            node.invalidatePaintBounds();
        }
        // a hidden box has no layout, and neither have its descendants
        const hasLayout = node.displayed && (!parent || parent.hasLayout);
        const turned = hasLayout !== node.hasLayout;
        if (resized) {
            node.width = width;
            node.height = height;
            node.stale |= MESH;
        } else if (node.settled && !turned) return moved;
        const restyled = (node.stale & LAYOUT) !== 0;
        node.stale &= ~LAYOUT;
        node.settled = true;
        node.hasLayout = hasLayout;
        if (node.text) {
            borderEdges.forEach((edge, i) => {
                const inset = flex.getComputedPadding(edge) + flex.getComputedBorder(edge);
                if (inset !== node.insets[i]) node.stale |= MESH;
                node.insets[i] = inset;
            });
        }
        if (resized || restyled || turned) for (const kid of node.kids) this.readLayout(kid);
        else this.readChangedKids(node);
        return moved || resized || restyled;
    }

    /**
     * Reads the changed children, and their siblings if these may have moved. Absolutely positioned siblings never
     * move.
     */
    private readChangedKids({ kids }: GuiNode) {
        let pushes = false;
        for (const kid of kids) if (!kid.settled && this.readLayout(kid) && !kid.absolute) pushes = true;
        if (pushes) for (const kid of kids) if (!kid.absolute) this.readLayout(kid);
    }

    /** Marks texts as stale if fonts were added or loaded, and waiting nodes if a picture was loaded. */
    private checkLoaded() {
        if (this.fontEpoch !== this.fonts.epoch) {
            this.fontEpoch = this.fonts.epoch;
            for (const node of this.nodes) {
                if (!node?.text) continue;
                node.flex.markDirty();
                node.invalidate(LAYOUT | MESH);
            }
        }
        if (this.pictureEpoch !== this.pictures.epoch) {
            this.pictureEpoch = this.pictures.epoch;
            for (const node of this.nodes) {
                if (!node?.waiting) continue;
                if (node.kind === 'image') node.flex.markDirty();
                node.invalidate(node.kind === 'image' ? LAYOUT | MESH : MESH);
            }
        }
    }

    /** Updates layout, display list and vertices. Returns whether the surface must be drawn again. */
    update(): boolean {
        this.layout();
        this.checkTransforms();
        if (!this.stale && !this.display.needsRebuild) return false;
        this.rescale(Math.abs(this.root.scaleX) || 1);
        this.display.build(this.root);
        this.vertices.write(this.display.all);
        this.stale = 0;
        this.revision++;
        return true;
    }

    private checkTransforms() {
        if (!(this.stale & MOVE)) return;
        this.stale &= ~MOVE;
        for (const node of this.movedNodes) if (node.hasMoved()) this.stale |= PLACE;
        this.movedNodes.clear();
    }

    /** Marks all meshes as stale if the scale has changed: smoothed edges and glyphs depend on the size of a pixel. */
    private rescale(scale: number) {
        if (scale === this.display.scale) return;
        this.display.scale = scale;
        for (const node of this.nodes) {
            if (!node) continue;
            node.stale |= MESH;
            node.cellScale = 0;
            node.hasPaintBounds = false;
        }
    }
}
