/*
 * Tests on the flags and tag of a virtual node, and a uniform way to read its children.
 */
import { NodeType, type VNode } from './node';

/** Blocks have no element of their own. A widget's element is that of its root. */
export const hasElement = (node: VNode) => node.desc !== undefined && !(node.type & NodeType.Empty);

export const childrenOf = (node: VNode): readonly VNode[] =>
    Array.isArray(node.children) ? node.children : node.children ? [node.children] : [];

export const isWidgetNode = (node: VNode) => (node.type & NodeType.Widget) !== 0;
export const isWidgetRootNode = (node: VNode) => (node.type & NodeType.WidgetRoot) !== 0;

/**
 * The widget test comes first because the tag of such a node is a widget name. Other nodes must
 * have a `desc`, or this throws.
 */
const hasTag =
    (...tags: string[]) =>
    (node: VNode) =>
        !isWidgetNode(node) && tags.includes(node.desc!.tag);

export const isContainerNode = hasTag('div', 'input');
export const isTextNode = hasTag('span');
export const isImageNode = hasTag('img');
export const isInputNode = hasTag('input', 'textarea');
