import { type Affine, type Box, identity } from './affine';
import type { Shelf } from './atlas';
import type { Ink } from './color';
import { createFlex, type Flex } from './flex';
import type { Gradient } from './gradient';
import type { Mesh } from './mesh';
import type { Picture, Slice } from './picture';
import type { Values } from './props';
import type { Surface } from './surface';
import type { Shadow, Text } from './text';

/** Flags for what a change invalidates. The rest stays cached. */
export const LAYOUT = 1; // layout, and then the meshes of resized nodes
export const MESH = 2; // this node's own meshes
export const PLACE = 4; // how cached meshes are drawn, for example their order or opacity
export const MOVE = 8; // a transform; redraws only if it differs from the last frame

export const ENABLE = { auto: 0, none: 1, visible: 2 };

export const EMPTY_BOX: Box = [0, 0, 0, 0];

export type Kind = 'box' | 'text' | 'image' | 'canvas';

/** A GUI node: its position in the tree, its box, its style, and the meshes made from them. */
export class GuiNode {
    parent: GuiNode | null = null;
    kids: GuiNode[] = [];
    /** Children in paint order; null until `paintOrder` sorts them. */
    painted: GuiNode[] | null = null;
    readonly flex: Flex = createFlex();

    x = 0;
    y = 0;
    width = 0;
    height = 0;

    enable = ENABLE.auto;
    displayed = true;
    absolute = false;
    visible = true;
    clipped = false;
    opacity = 1;
    z = 0;

    /** Translation in the parent's units. `moveXShare` is added to it, as a share of the node's width. */
    moveX = 0;
    moveXShare = 0;
    moveY = 0;
    moveYShare = 0;
    turn = 0;
    scaleX = 1;
    scaleY = 1;
    originX = 0.5;
    originY = 0.5;
    originXIsShare = true;
    originYIsShare = true;

    background: Ink = 0;
    gradient: Gradient | null = null;
    radius = 0;
    borderColor: Ink = 0;
    borders: [number, number, number, number] = [0, 0, 0, 0];
    shadow: Shadow | null = null;
    source = '';
    clip: [number, number, number, number] = [0, 0, 1, 1];
    fit = 0;
    frame = '';
    frameClip: [number, number, number, number] = [0, 0, 1, 1];
    slice: Slice = { edges: [0, 0, 0, 0], fill: false, repeatX: 0, repeatY: 0 };
    /** Hue in degrees, saturation and brightness from -100 to 100. */
    tone: [number, number, number] | null = null;
    text: Text | null = null;

    stale = MESH;
    /**
     * Whether the layout of the node and its descendants is up to date. If false, it is false for all ancestors, or
     * only for those below the relayout boundary.
     */
    settled = false;
    /** Whether the node and all its ancestors were displayed in the last layout. */
    hasLayout = true;
    meshes: Mesh[] = [];
    /** Transform to screen pixels. Updated with each display list if the node may be visible. */
    readonly at = identity();
    /** Result of `snap`: `at` with the edges of the node's box rounded to whole pixels. */
    readonly snapped = identity();
    /** Area that the node and its descendants may paint, in its own units. See `paintBoundsOf`. */
    paintBounds: Box = EMPTY_BOX;
    /** Whether `paintBounds` is up to date. If false, it is false for all ancestors, unless one is hidden. */
    hasPaintBounds = false;
    /** Whether the meshes were built for a slanted node: its fill and border have antialiased edges. */
    slanted = false;
    /** Scale for which the text's glyphs are drawn. 0 stands for the display's scale. */
    cellScale = 0;
    /** The node's scale when its text was last drawn. */
    seenScale = 0;
    glyphEpoch = -1;
    readonly shelves = new Set<Shelf>();
    /** Padding and border of a text: left, top, right, bottom. */
    readonly insets: [number, number, number, number] = [0, 0, 0, 0];
    /** Content of a canvas node. */
    canvas: Picture | null = null;
    /** Whether the node needs a picture that isn't loaded yet. */
    waiting = false;

    /** Class ids. Later classes override earlier ones. */
    classes: readonly number[] = [];
    /** Names of the properties set on the node itself, which override its classes. */
    readonly own = new Set<string>();
    /** Last written values by property. */
    readonly last = new Map<string, Values>();
    private drawn: number[] = [];

    constructor(
        readonly surface: Surface,
        readonly id: number,
        readonly kind: Kind,
    ) {}

    invalidate(what: number) {
        this.stale |= what;
        this.surface.stale |= what;
        if (what & MOVE) this.surface.movedNodes.add(this);
        this.invalidatePaintBounds();
        if (what & LAYOUT) for (let up: GuiNode | null = this; up?.settled; up = up.parent) up.settled = false;
    }

    /** Marks the paint bounds of the node and its ancestors as stale. */
    invalidatePaintBounds() {
        for (let up: GuiNode | null = this; up?.hasPaintBounds; up = up.parent) up.hasPaintBounds = false;
    }

    /**
     * Returns whether the transform has changed since the last call. Animations write it each frame, even without a
     * change.
     */
    hasMoved(): boolean {
        const { moveX, moveXShare, moveY, moveYShare, turn, scaleX, scaleY } = this;
        const now = [moveX, moveXShare, moveY, moveYShare, turn, scaleX, scaleY];
        const moved = now.some((value, i) => value !== this.drawn[i]);
        this.drawn = now;
        return moved;
    }

    /** Returns the transform to the parent's units, written into `out` to save an allocation. */
    transform(out: Affine = identity()): Affine {
        const ox = this.originXIsShare ? this.originX * this.width : this.originX;
        const oy = this.originYIsShare ? this.originY * this.height : this.originY;
        const x = this.x + this.moveX + this.moveXShare * this.width;
        const y = this.y + this.moveY + this.moveYShare * this.height;
        const turn = (this.turn * Math.PI) / 180;
        const cos = this.turn ? Math.cos(turn) : 1;
        const sin = this.turn ? Math.sin(turn) : 0;
        out.a = cos * this.scaleX;
        out.b = sin * this.scaleX;
        out.c = -sin * this.scaleY;
        out.d = cos * this.scaleY;
        out.e = x + ox - out.a * ox - out.c * oy;
        out.f = y + oy - out.b * ox - out.d * oy;
        return out;
    }
}

/** Returns the depth of a node: 1 for the surface's root, 0 for a node outside the tree. */
export function layerOf(node: GuiNode): number {
    let depth = 1;
    let top = node;
    for (; top.parent; top = top.parent) depth++;
    return top === node.surface.root ? depth : 0;
}

export function detach(node: GuiNode) {
    const { parent } = node;
    if (!parent) return;
    parent.kids.splice(parent.kids.indexOf(node), 1);
    parent.painted = null;
    parent.flex.removeChild(node.flex);
    node.parent = null;
    parent.invalidate(LAYOUT | PLACE);
}

/** Puts a node under a parent, before a sibling or last. A node can't go below itself. */
export function attach(node: GuiNode, parent: GuiNode, before: GuiNode | null) {
    for (let up: GuiNode | null = parent; up; up = up.parent) if (up === node) return;
    if (before === node) return;
    detach(node);
    const at = before ? parent.kids.indexOf(before) : parent.kids.length;
    parent.kids.splice(at, 0, node);
    parent.painted = null;
    parent.flex.insertChild(node.flex, at);
    node.parent = parent;
    parent.invalidate(LAYOUT | PLACE);
}

/** Children from the lowest to the topmost. */
export function paintOrder(node: GuiNode): GuiNode[] {
    if (!node.painted) {
        const layered = node.kids.some((kid) => kid.z !== 0);
        node.painted = layered ? [...node.kids].sort((a, b) => a.z - b.z) : node.kids;
    }
    return node.painted;
}
