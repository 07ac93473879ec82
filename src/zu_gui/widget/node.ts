import type { Element } from 'zu_gui/engine/element';
import type { NodeData } from './node_data';
import type { Painter } from './painter';
import type { Data, Widget } from './widget';

/** What of a node can change between two renders. Blocks keep the number of their branch from bit 16 up. */
export enum NodeType {
    /** Nothing, and nothing below it either. */
    Static = 1,
    For = 2,
    If = 4,
    /** Places the widget that its tag names. */
    Widget = 8,
    /** The root of a template: its element also takes what the nodes that place the widget say. */
    WidgetRoot = 16,
    Tag = 32,
    Class = 64,
    Style = 128,
    Event = 256,
    Attr = 512,
    Content = 1024,
    /** Has no element of its own. */
    Empty = 2048,
    /** A list whose items are known by their "key" attribute. */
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
    /** Classes that all may use: names, or their hashes. */
    class?: (string | number)[];
    /** The text of a span, or the props of a widget. */
    content?: Data;
    propsHash?: number;
}

/** The element to create into, and the one to create before. */
export interface InsertPosition {
    node: Element;
    next: Element | null;
    painter: Painter;
}

export type Children = VNode | VNode[] | undefined | null;

/** One node of a widget's render. That of the first render stay, later renders only tell what changed. */
export class VNode {
    /** The dynamic nodes below a block or root, parents before children, down to the next block. */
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
