import type { Element } from 'zu_gui/engine/element';
import type { NodeData } from './node_data';
import type { Painter } from './painter';
import type { Data, Widget } from './widget';

/**
 * Flags for the kind of a node, and for its parts that can change between two renders. An `If` block also stores the
 * number of its branch, from bit 16 upwards.
 */
export enum NodeType {
    /** Neither the node nor anything below it can change. */
    Static = 1,
    For = 2,
    If = 4,
    /** Places the widget with the name in its tag. */
    Widget = 8,
    /**
     * Root of a template. Its element also receives classes, styles, attributes and events of the nodes that place the
     * widget.
     */
    WidgetRoot = 16,
    Tag = 32,
    Class = 64,
    Style = 128,
    Event = 256,
    Attr = 512,
    Content = 1024,
    /** Has no element of its own. */
    Empty = 2048,
    /** A list whose items are identified by their "key" attribute. */
    KEY = 4096,
}

export type Styles = Record<string, unknown>;

export interface Descriptor {
    tag: string;
    attrs?: Record<string, Data>;
    style?: Styles | Styles[];
    /** Handler texts by event name. */
    events?: Record<string, string>;
    /** Classes of the widget's own sheet. */
    clazz?: string | string[];
    /** Classes that all widgets can use: names, or their hashes. */
    class?: (string | number)[];
    /** The text of a span, or the props of a widget. */
    content?: Data;
    propsHash?: number;
}

/** Position of a new element: inside `node` and before `next`, or at the end if `next` is null. */
export interface InsertPosition {
    node: Element;
    next: Element | null;
    painter: Painter;
}

export type Children = VNode | VNode[] | undefined | null;

/** A node of a widget's render. Later renders update the existing nodes where possible. */
export class VNode {
    /**
     * The dynamic nodes of a block or root, and the root itself. Of a nested block, only the block's own node is
     * included.
     */
    indexs?: VNode[] | null = undefined;
    did?: unknown = undefined;
    sid?: number = undefined;
    widget?: Widget = undefined;
    parent?: VNode | null = undefined;
    offset = 0;
    realNode?: Element = undefined;
    ext?: NodeData = undefined;
    link?: Widget = undefined;
    didMap?: Map<unknown, VNode> = undefined;

    constructor(
        public desc: Descriptor | undefined,
        public children: Children,
        public type: number,
    ) {}
}
