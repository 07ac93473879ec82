import type { Atlas } from './atlas';
import type { Classes } from './classes';
import { Display } from './display';
import { borderEdges } from './flex';
import type { Fonts } from './fonts';
import { islandOf } from './island';
import { keepsLayout, measurePicture, measureText } from './measure';
import { detach, GuiNode, type Kind, LAYOUT, MESH, MOVE, PLACE } from './node';
import type { Picture } from './picture';
import { measureAgain } from './props';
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

/** One tree of nodes with its layout and what is drawn of it. */
export class Surface {
    nodes: (GuiNode | undefined)[] = [undefined];
    readonly root: GuiNode;
    stale = LAYOUT | MESH | PLACE;
    /** Nodes whose transform was written since the last list. */
    readonly movers = new Set<GuiNode>();
    /** Nodes whose limits or paddings are shares of the box around them. */
    readonly sharing = new Set<GuiNode>();
    /** The one box in which texts have changed while nothing outside it can move. */
    private island: GuiNode | undefined;
    readonly display: Display;
    readonly vertices = new Vertices();
    /** Rises with every new list: the painter then sends the vertices again. */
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

    /** Sets the place on the target, in whole pixels from its lower left corner. */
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

    /** Frees a node and all below it, and gives them; their ids are never used again. */
    destroy(node: GuiNode): GuiNode[] {
        if (node === this.root) return [];
        detach(node);
        const gone: GuiNode[] = [];
        const free = (one: GuiNode) => {
            for (const kid of one.kids) {
                one.flex.removeChild(kid.flex);
                free(kid);
            }
            this.pictures.hold('', one.source);
            this.pictures.hold('', one.frame);
            one.flex.free();
            this.sharing.delete(one);
            this.nodes[one.id] = undefined;
            gone.push(one);
        };
        free(node);
        return gone;
    }

    setText(node: GuiNode, content: string) {
        const { text } = node;
        if (!text || text.content === content) return;
        if (!node.settled) {
            text.content = content;
            text.reset();
            node.flex.markDirty();
            node.touch(MESH | LAYOUT);
            return;
        }
        const keeps = keepsLayout(node, content);
        node.touch(MESH);
        if (!keeps) this.relayout(node);
    }

    /** As little as can be: most texts stand in a card, a button or a bar of a fixed size. */
    private relayout(node: GuiNode) {
        const island = this.stale & LAYOUT || this.sharing.size ? undefined : islandOf(node);
        if (!island || (this.island && this.island !== island)) {
            node.touch(LAYOUT);
            return;
        }
        this.island = island;
        for (let up = node; up !== island; up = up.parent!) up.settled = false;
    }

    layout() {
        this.notice();
        const { island } = this;
        this.island = undefined;
        if (!(this.stale & LAYOUT)) {
            if (island && this.nodes[island.id]) this.layoutInside(island);
            return;
        }
        island?.touch(LAYOUT);
        for (const node of this.sharing) measureAgain(node);
        this.root.flex.calculateLayout(this.width, this.height);
        this.take(this.root);
        this.stale &= ~LAYOUT;
        this.stale |= PLACE;
    }

    /** Its own place is read no more until all around it is laid out again, which the library knows to be due. */
    private layoutInside(island: GuiNode) {
        island.flex.calculateLayout(island.width, island.height);
        this.takeChanged(island);
        this.stale |= PLACE;
    }

    /**
     * Reads back what can have changed, and says whether that may push others about. Every question to the layout
     * library costs more than all of this.
     */
    private take(node: GuiNode): boolean {
        const { flex, parent } = node;
        const x = flex.getComputedLeft();
        const y = flex.getComputedTop();
        // what was never laid out has no number for a size
        const width = flex.getComputedWidth() || 0;
        const height = flex.getComputedHeight() || 0;
        const moved = x !== node.x || y !== node.y;
        const resized = width !== node.width || height !== node.height;
        if (moved || resized) {
            node.x = x;
            node.y = y;
            node.spread();
        }
        // a hidden box has no layout, nor has anything in it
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
                node.insets[i] = flex.getComputedPadding(edge) + flex.getComputedBorder(edge);
            });
        }
        if (resized || restyled || turned) for (const kid of node.kids) this.take(kid);
        else this.takeChanged(node);
        return moved || resized || restyled;
    }

    /** Siblings stay where they are unless another's box or margins have changed; those at a place of their own always. */
    private takeChanged({ kids }: GuiNode) {
        let pushes = false;
        for (const kid of kids) if (!kid.settled && this.take(kid) && !kid.absolute) pushes = true;
        if (pushes) for (const kid of kids) if (!kid.absolute) this.take(kid);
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
        if (!this.stale && !this.display.unsettled) return false;
        this.rescale(Math.abs(this.root.scaleX) || 1);
        this.display.build(this.root);
        this.vertices.write(this.display.all);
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
        if (scale === this.display.scale) return;
        this.display.scale = scale;
        for (const node of this.nodes) {
            if (!node) continue;
            node.stale |= MESH;
            node.cellScale = 0;
            node.reachKnown = false;
        }
    }
}
