import type { Document } from 'zu_gui/engine/document';
import type { Element } from 'zu_gui/engine/element';
import { reportFailure } from 'zu_utils/util/failure';
import { deepCopy } from 'zu_utils/util/util';
import { create, make } from './create';
import { replaceBlock } from './diff';
import { addNativeEventListener2, addUserEventListener, removeListeners, USER_EVENT_PRE } from './event';
import { paintAttach, paintCmd3, requestFlush } from './flush';
import { type Descriptor, type InsertPosition, NodeType, type VNode } from './node';
import { NodeData } from './node_data';
import { isTextNode, isWidgetNode, isWidgetRootNode } from './node_kind';
import {
    applyClasses,
    collectClasses,
    patchElementAttrs,
    patchElementClass,
    patchElementStyle,
    patchText,
} from './patch';
import { findNextAndParent } from './place';
import { getRealNode, getRealParentNode, getVNodeWithRealNode } from './real_node';
import { type Data, factory, relative, type Widget } from './widget';

export * from './flush';
export * from './node_kind';
export * from './patch';
export * from './real_node';
export { mergeDiffStyle, mergeDiffStyle1, setAttStyle, setWidgetDiffStyle, verifyBorderImage } from './style_diff';

/** Always false: repaints reuse existing nodes where possible. */
export const forceReplace = false;

const NO_CONFIG = {};
const CREATE = 'paint create fail, ';
const REPLACE = 'paint replace fail, ';
const { Class, Style, Attr, Event, Content } = NodeType;

let createHandler: ((node: VNode) => void) | undefined;

/** Sets a function that is called for every created node that is an element or places a widget. */
export function setCreateHandler(handler?: (node: VNode) => void) {
    createHandler = handler;
}

/** Creates and updates the elements of a document from virtual nodes. */
export class Painter {
    constructor(public document: Document) {}

    createNode(node: VNode, position: InsertPosition) {
        if (isWidgetNode(node)) createWidget(node, position);
        else createElement(this.document, node);
        createHandler?.(node);
    }

    replaceNode(old: VNode, node: VNode) {
        if (isWidgetNode(old)) replaceWidget(old, node);
        else replaceElement(old, node);
    }

    removeNode(node: VNode) {
        const element = getRealNode(node);
        removeChildrenWidget(node);
        element?.remove();
    }

    paintWidget(widget: Widget, reset?: boolean) {
        if (widget.context) {
            paintWidget(widget, widget.context, reset);
            return;
        }
        const place = widget.parentNode;
        const parent = getRealParentNode(place);
        if (!parent) {
            console.warn('parent is not exist, widget:', widget.name);
            return;
        }
        // If an earlier attempt to show the widget has failed, other elements may already follow at this place.
        const isLate = !widget.tree && !place!.realNode;
        const end = { node: parent, next: null, painter: this };
        paintWidget(widget, isLate ? findNextAndParent(place!, this) : end, reset);
        if (isLate) paintAttach(widget);
    }
}

/** Runs an action. Reports an error instead of throwing it, so that other widgets are still shown. */
function attempt(failure: string, widget: Widget, action: () => void) {
    try {
        action();
    } catch (error) {
        reportFailure(`${failure}${widget.name}`, error);
    }
}

// ---- elements

function createElement(document: Document, node: VNode) {
    const desc = node.desc!;
    const element = document.createElement(desc.tag);
    if (!element) throw new Error(`element not found, tag: ${desc.tag}`);
    node.realNode = element;
    (element as Element & { virtual: VNode }).virtual = node;
    const data = new NodeData();
    node.ext = data;
    if (isWidgetRootNode(node)) patchRoot(node, true);
    else {
        patchElementClass(element, node);
        if (desc.style) patchElementStyle(desc.style, undefined, element, node, data);
        patchElementAttrs(element, node);
        if (desc.events) bindAll([node], element, data);
    }
    patchText(node, desc.content, undefined);
}

function replaceElement(old: VNode, { desc }: VNode) {
    const element = old.realNode!;
    const data = old.ext!;
    const last = old.desc!.content;
    old.desc = desc;
    if (isWidgetRootNode(old)) patchRoot(old);
    else {
        if (old.type & Class) patchElementClass(element, old);
        if (old.type & Style) {
            const applied = data.style;
            data.style = undefined;
            patchElementStyle(desc!.style, applied, element, old, data);
        }
        if (old.type & Attr) patchElementAttrs(element, old);
        if (old.type & Event) bindAll([old], element, data);
    }
    if (isTextNode(old)) patchText(old, desc!.content, last);
}

/**
 * Binds events. Widget events are bound to the node and bubble through the node tree; all others are bound to the
 * element.
 */
function bindEvents(events: Descriptor['events'], node: VNode, element: Element, data: NodeData) {
    for (const name in events) {
        const text = events[name];
        if (name.startsWith(USER_EVENT_PRE)) addUserEventListener(node, name, name, text);
        else if (name) addNativeEventListener2(node, element, name, name, text, data);
    }
}

/** Returns the nodes with their events, to be compared with those that are bound. */
function describeEvents(nodes: VNode[]): (string | object)[] {
    const list: (string | object)[] = [];
    for (const node of nodes) {
        const events = node.desc!.events;
        if (!events) continue;
        list.push(node);
        for (const name in events) list.push(name, events[name]);
    }
    return list;
}

function bindAll(nodes: VNode[], element: Element, data: NodeData) {
    const events = describeEvents(nodes);
    if (events.length === data.events.length && events.every((one, i) => one === data.events[i])) return;
    data.events = events;
    removeListeners(element, data);
    for (const node of nodes) bindEvents(node.desc!.events, node, element, data);
}

/** Binds events to a node and its element, after removing the element's listeners that `old` records. */
export function patchElementEvents(events: Descriptor['events'], node: VNode, element: Element, old?: NodeData) {
    if (old) removeListeners(element, old);
    const data = node.ext!;
    data.nativeEventList = [];
    data.events = [events ?? {}]; // Makes the next `bindAll` bind the events of the template again.
    bindEvents(events, node, element, data);
}

export const patchNodeEvents = (node: VNode) => patchElementEvents(node.desc!.events, node, node.realNode!, node.ext);

/** Returns the root of a template and the nodes that place its widget. They all share one element. */
function levelsOf(root: VNode): VNode[] {
    const levels = [root];
    for (let node = root.parent; node && !node.realNode; node = node.parent) if (node.desc) levels.push(node);
    return levels;
}

/**
 * Updates the element of a widget's root. Classes, styles and attributes of the nodes that place the widget override
 * those of the root. The events of all these nodes are bound.
 */
function patchRoot(root: VNode, isNew = false) {
    const element = root.realNode!;
    if (element.isDestroy) return;
    const data = root.ext!;
    const levels = levelsOf(root);
    const classes: number[] = [];
    const alreadySet = new Set<string>();
    for (const node of levels) {
        node.ext ??= new NodeData();
        if (isNew) node.ext.attrs = undefined; // The previous attributes were set on another element.
        collectClasses(node.desc!, node.widget, classes);
        patchElementAttrs(element, node, alreadySet);
    }
    applyClasses(element, classes);
    bindAll(levels, element, data);
    const applied = data.style;
    data.style = undefined;
    for (let i = levels.length - 1; i >= 0; i--) {
        const { style } = levels[i].desc!;
        if (style) patchElementStyle(style, applied, element, levels[i], data);
    }
}

// ---- widgets placed by templates

/**
 * Returns the props of a widget, which are its attributes if it has no content. Constant props are copied, because
 * widgets may change them and the template is shared.
 */
function propsOf({ content, attrs }: Descriptor, type: number): Data {
    if (content === undefined || content === null) return attrs && { ...attrs };
    return type & Content ? content : deepCopy(content);
}

export const equalProps = (old: Descriptor, desc: Descriptor, _node?: VNode) => old.propsHash === desc.propsHash;

function dashedPath({ tpl }: Widget): string {
    if (!tpl) return '';
    tpl.wpath ??= (tpl.path ?? '').replaceAll('/', '-');
    return tpl.wpath;
}

function createWidget(node: VNode, position: InsertPosition) {
    const owner = node.widget!;
    const desc = node.desc!;
    const widget = factory(relative(desc.tag, dashedPath(owner)), position.painter);
    if (!widget) throw new Error(`widget not found, name: ${desc.tag}`);
    widget.context = position;
    node.link = widget;
    owner.children.push(widget);
    widget.parentNode = node;
    node.ext = new NodeData();
    node.ext.r_inneStyle = desc.style;
    const props = propsOf(desc, node.type);
    attempt(CREATE, widget, () => {
        if (props !== undefined) widget.setProps(props);
        widget.create();
        widget.paint();
    });
    widget.context = null;
    if (!widget.inDomTree) paintAttach(widget);
}

function replaceWidget(old: VNode, { desc }: VNode) {
    const widget = old.link;
    const last = old.desc!;
    const isSame = equalProps(last, desc!);
    const hasAttributes = (old.type & (Class | Style | Attr | Event)) !== 0;
    if (!widget || (isSame && !hasAttributes)) return;
    old.desc = desc;
    old.ext!.r_inneStyle = desc!.style;
    if (!isSame) {
        attempt(REPLACE, widget, () => {
            const props = propsOf(desc!, old.type);
            const before = propsOf(last, old.type);
            if (old.ext?.propsUpdate) widget.updateProps(props, before);
            else widget.setProps(props, before);
            widget.paint();
        });
    }
    // Updates the root here, because a widget with unchanged props isn't painted.
    const root = hasAttributes ? getVNodeWithRealNode(widget.tree) : undefined;
    if (root) patchRoot(root);
}

/** Destroys the widgets that a node or any node below it places, and removes them from their parent's `children`. */
export function removeChildrenWidget(node: VNode) {
    if (node.link) {
        removeWidget(node.link);
        const children = node.widget?.children ?? [];
        const index = children.indexOf(node.link);
        if (index >= 0) children.splice(index, 1);
    }
    const { children } = node;
    if (Array.isArray(children)) for (const child of children) removeChildrenWidget(child);
    else if (children) removeChildrenWidget(children);
}

/** A widget is removed even if its `destroy` throws. Otherwise it could never be closed. */
function destroy(widget: Widget): boolean {
    widget.runEndings();
    try {
        return widget.destroy();
    } catch (error) {
        reportFailure(`destroy fail, ${widget.name}`, error);
        widget.forelet?.removeWidget(widget);
        return true;
    }
}

function destroyChildren(widget: Widget) {
    for (const child of widget.children) {
        if (destroy(child)) destroyChildren(child);
        child.inDomTree = false;
        clearTree(child);
    }
}

function clearTree(widget: Widget) {
    widget.tree = null;
    widget.isGone = true;
}

/** Destroys a widget and those inside it. The caller removes the elements. */
export function removeWidget(widget: Widget) {
    if (!destroy(widget)) return;
    destroyChildren(widget);
    if (widget.inDomTree) {
        widget.detach();
        widget.inDomTree = false;
    }
    clearTree(widget);
}

// ---- painting

/** Returns the widget's name, followed by those of inner widgets that share its root element. */
export function getShowWidgetName(node: VNode, name: string): string {
    const inner = node.link;
    return inner?.tree ? `${name} ${getShowWidgetName(inner.tree, inner.name)}` : name;
}

function createTree(widget: Widget, render: VNode, position: InsertPosition): VNode {
    const isStatic = (render.type & NodeType.Static) !== 0;
    const tree = isStatic ? make(widget, widget.parentNode, render, position) : render;
    if (!isStatic) create(widget, widget.parentNode, tree, position);
    const root = getRealNode(tree);
    if (!root) throw new Error(`no root element, widget: ${widget.name}`);
    root.setAttribute('w_tag', getShowWidgetName(tree, widget.name));
    widget.tree = tree;
    return tree;
}

/** Widgets whose trees are being created or updated. */
const painting = new Set<Widget>();

function createFirst(widget: Widget, render: VNode, position: InsertPosition) {
    createTree(widget, render, position);
    painting.delete(widget);
    widget.firstPaint();
}

function update(widget: Widget, render: VNode, position: InsertPosition) {
    widget.beforeUpdate();
    replaceBlock(widget.tree!, render, position.painter);
    paintCmd3(widget, 'afterUpdate', []);
}

/** Creates the elements again, at the position of the old ones. */
function rebuild(widget: Widget, render: VNode, position: InsertPosition) {
    widget.beforeUpdate();
    const old = widget.tree!;
    const element = getRealNode(old)!;
    removeChildrenWidget(old);
    const parent = element.parentNode ?? position.node;
    const next = element.nextSibling ?? null;
    element.remove();
    widget.children = [];
    createTree(widget, render, { ...position, node: parent, next });
    paintCmd3(widget, 'afterUpdate', []);
}

type PaintMode = [failure: string, paint: (widget: Widget, render: VNode, position: InsertPosition) => void];
const creating: PaintMode = [CREATE, createFirst];
const updating: PaintMode = [REPLACE, update];
const rebuilding: PaintMode = ['paint reset fail, ', rebuild];

export function paintWidget(widget: Widget, position: InsertPosition, reset?: boolean) {
    const template = widget.tpl?.value;
    if (!template || widget.isGone) return;
    if (painting.has(widget)) {
        // Requested during a paint of the same widget, for example by a widget inside it: waits for the next flush.
        paintCmd3(widget, 'paint', [reset]);
        return;
    }
    requestFlush();
    const render = template(widget.getConfig() ?? NO_CONFIG, widget.props, widget.state, widget);
    const [failure, paint] = !widget.tree ? creating : reset ? rebuilding : updating;
    painting.add(widget);
    attempt(failure, widget, () => paint(widget, render, position));
    painting.delete(widget);
    if (widget.tree || widget.isGone) return;
    // The first paint has failed. Destroys the child widgets that it has created: the next paint creates them again.
    destroyChildren(widget);
    widget.children = [];
}
