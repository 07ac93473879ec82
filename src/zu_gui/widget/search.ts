import { type Descriptor, NodeType, type VNode } from './node';
import { childrenOf, hasElement, isContainerNode } from './node_kind';

export const getAttribute = (attrs: Descriptor['attrs'], name: string) => attrs?.[name];

function find(node: VNode | null | undefined, fits: (node: VNode) => boolean): VNode | undefined {
    for (const child of node ? childrenOf(node) : []) {
        if (hasElement(child) && fits(child)) return child;
        const found = !hasElement(child) || isContainerNode(child) ? find(child, fits) : undefined;
        if (found) return found;
    }
    return undefined;
}

/**
 * Returns the first node below `node` that has the attribute, with this value if one is given. Doesn't search the
 * trees of other widgets.
 */
export const findNodeByAttr = (node: VNode | null | undefined, name: string, value?: unknown) =>
    find(node, ({ desc }) => {
        const own = getAttribute(desc!.attrs, name);
        return value === undefined ? own !== undefined : own === value;
    });

/** Returns the first node below `node` that is a container with this tag or places a widget with this full name. */
export const findNodeByTag = (node: VNode | null | undefined, tag: string) =>
    find(node, (one) => {
        if (one.type & NodeType.Widget) return (one.link?.name ?? one.desc!.tag) === tag;
        return isContainerNode(one) && one.desc!.tag === tag;
    });
