import { create, createItems, identityOf, insertElement, remember, remove } from './create';
import { type InsertPosition, NodeType, type VNode } from './node';
import { childrenOf, hasElement } from './node_kind';
import type { Painter } from './painter';
import { findNextAndParent, firstElement } from './place';
import { getRealNode } from './real_node';

const { Static, For, If, Tag } = NodeType;

/** Updates an existing node to its new render. */
export function replaceBlock(old: VNode, node: VNode, painter: Painter) {
    if (old.type & If) replaceBranch(old, node, painter);
    else if (old.type & For) replaceItems(old, node, painter);
    else {
        if (!(old.type & Static) && hasElement(old)) replaceNode(old, node, painter);
        replaceDynamic(old, node, painter);
    }
}

/**
 * Updates the dynamic nodes. Both lists come from the same place in the same template, so nodes with the same index
 * correspond.
 */
function replaceDynamic(old: VNode, node: VNode, painter: Painter) {
    const news = node.indexs;
    if (!news) return;
    const olds = old.indexs!;
    for (let i = 0; i < news.length; i++) {
        const one = olds[i];
        // A root is the first node in its own list, and has already been updated.
        if (one === old) continue;
        if (one.type & If) replaceBranch(one, news[i], painter);
        else if (one.type & For) replaceItems(one, news[i], painter);
        else replaceNode(one, news[i], painter);
    }
}

function replaceNode(old: VNode, node: VNode, painter: Painter) {
    if (old.type & Tag && old.desc!.tag !== node.desc!.tag) {
        const position = findNextAndParent(old, painter);
        remove(old, painter);
        old.desc = node.desc;
        old.realNode = undefined;
        old.link = undefined;
        create(old.widget!, old.parent, old, position);
        return;
    }
    painter.replaceNode(old, node);
    old.desc = node.desc;
}

function replaceBranch(old: VNode, node: VNode, painter: Painter) {
    if (old.type === node.type) {
        if (hasElement(old)) replaceNode(old, node, painter);
        replaceDynamic(old, node, painter);
        return;
    }
    const position = findNextAndParent(old, painter);
    remove(old, painter);
    old.type = node.type;
    old.indexs = node.indexs;
    old.children = node.children;
    old.desc = node.desc;
    create(old.widget!, old.parent, old, position);
}

function replaceItems(block: VNode, node: VNode, painter: Painter) {
    const olds = block.children as VNode[];
    const news = node.children as VNode[];
    block.children = news;
    if (!olds.length) {
        if (news.length) createItems(block.widget!, block, news, findNextAndParent(block, painter));
    } else if (!news.length) {
        block.didMap = undefined;
        for (const item of olds) remove(item, painter);
    } else if (block.didMap) matchItems(block, olds, news, painter);
    else replaceByIndex(block, olds, news, painter);
}

function replaceByIndex(block: VNode, olds: VNode[], news: VNode[], painter: Painter) {
    for (let i = olds.length - 1; i >= news.length; i--) remove(olds[i], painter);
    if (news.length > olds.length) {
        const position = findNextAndParent(block, painter);
        for (let i = news.length - 1; i >= olds.length; i--) createItem(block, news[i], i, position);
    }
    for (let i = Math.min(olds.length, news.length) - 1; i >= 0; i--) keepItem(news, i, olds[i], painter);
}

function createItem(block: VNode, item: VNode, index: number, position: InsertPosition) {
    create(block.widget!, block, item, position);
    item.offset = index;
}

/**
 * Updates an item that is kept. It is stored at its new index first, since new elements in it use this index to find
 * their next sibling.
 */
function keepItem(items: VNode[], index: number, kept: VNode, painter: Painter) {
    const render = items[index];
    items[index] = kept;
    kept.offset = index;
    replaceBlock(kept, render, painter);
}

/** Matches items by their identity, from last to first, and moves those that are out of order. */
function matchItems(block: VNode, olds: VNode[], news: VNode[], painter: Painter) {
    const known = block.didMap!;
    const used = new Set<VNode>();
    let cursor = olds.length - 1;
    let anchor: InsertPosition | undefined;
    block.didMap = new Map();
    for (let i = news.length - 1; i >= 0; i--) {
        const item = news[i];
        const identity = identityOf(block, item);
        let kept = identity ? known.get(identity) : undefined;
        if (kept && used.has(kept)) kept = undefined;
        if (!kept) {
            anchor ??= placeBefore(block, i, painter);
            createItem(block, item, i, anchor);
        } else if (kept === olds[cursor]) {
            used.add(kept);
            while (cursor >= 0 && used.has(olds[cursor])) cursor--;
            keepItem(news, i, kept, painter);
            anchor = undefined;
        } else {
            used.add(kept);
            anchor ??= placeBefore(block, i, painter);
            keepItem(news, i, kept, painter);
            moveBefore(kept, anchor);
        }
        remember(block, news[i]);
    }
    for (const item of olds) if (!used.has(item)) remove(item, painter);
}

/** Returns the position of the item at `index`: before the elements of all later items. */
function placeBefore(block: VNode, index: number, painter: Painter): InsertPosition {
    const items = block.children as VNode[];
    for (let i = index + 1; i < items.length; i++) {
        const element = firstElement(items[i]);
        if (element) return { node: element.parentNode!, next: element, painter };
    }
    return findNextAndParent(block, painter);
}

function moveBefore(node: VNode, position: InsertPosition) {
    if (hasElement(node)) {
        const element = getRealNode(node);
        if (element) insertElement(element, position);
        return;
    }
    const children = childrenOf(node);
    for (let i = children.length - 1; i >= 0; i--) moveBefore(children[i], position);
}
