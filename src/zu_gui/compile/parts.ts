import type { Attribute, ElementNode, MarkupNode, Pieces } from './markup';
import { fail, flatten, hasCode, show } from './pieces';

/** Widget that shows an image from an atlas. */
export const IMAGE_WIDGET = 'psd-imgmap';

export const elementTags = ['div', 'span', 'img', 'input', 'textarea', 'canvas'];

/** Events of elements, by their names in templates. */
export const eventNames: Record<string, string> = {
    'on-up': 'pointerup',
    'on-down': 'pointerdown',
    'on-tap': 'pointerclick',
    'on-move': 'pointermove',
    'on-longtap': 'longTap',
    'on-dbltap': 'dbclick',
    'on-multipointer': 'multipointer',
    'on-change': 'change',
    'on-blur': 'blur',
    'on-focus': 'focus',
    'on-scroll': 'scroll',
};

export const eventOf = (name: string) => eventNames[name] ?? (name.startsWith('ev-') ? name : undefined);

/** The attributes and the content of an element, sorted by purpose. */
export interface Parts {
    tag: string;
    isWidget: boolean;
    /** The attribute "w-tag" if it contains code, which determines the tag at run time. */
    tagCode?: Pieces;
    clazz?: Attribute;
    shared?: Attribute;
    style?: Attribute;
    events: Attribute[];
    attrs: Attribute[];
    did?: Attribute;
    /** The text of a span or the props of a widget. */
    content?: Pieces;
    children: MarkupNode[];
}

const fields: Record<string, 'clazz' | 'shared' | 'style' | 'did'> = {
    'w-class': 'clazz',
    class: 'shared',
    style: 'style',
    'w-did': 'did',
};

/** Replaces an "img" by an `IMAGE_WIDGET`, if it has a source whose fixed text contains neither "/" nor ":". */
function toAtlasImage(node: ElementNode): ElementNode {
    const source = node.attributes.find(({ name }) => name === 'src');
    const isFile = source?.pieces.some((piece) => typeof piece === 'string' && /[/:]/.test(piece));
    if (!source || isFile) return node;
    const attributes = node.attributes.filter((attribute) => attribute !== source);
    const { pieces, line } = source;
    return { ...node, tag: IMAGE_WIDGET, attributes, children: [{ kind: 'text', pieces, line }] };
}

function contentOf({ tag, children }: ElementNode, isWidget: boolean): Pieces | undefined {
    if (tag === 'span') return flatten(children, tag);
    if (isWidget && children.length) return flatten(children, tag);
    for (const child of children) {
        if (child.kind === 'text') fail(`text needs a <span> around it: ${show(child.pieces)}`, child.line);
    }
    return undefined;
}

export function partsOf(element: ElementNode): Parts {
    const node = element.tag === 'img' ? toAtlasImage(element) : element;
    const isWidget = !elementTags.includes(node.tag);
    const content = contentOf(node, isWidget);
    const children = content ? [] : node.children;
    const parts: Parts = { tag: node.tag, isWidget, events: [], attrs: [], content, children };
    for (const attribute of node.attributes) {
        const { name, pieces, line } = attribute;
        if (fields[name]) parts[fields[name]] = attribute;
        else if (name === 'w-tag') parts.tagCode = pieces;
        else if (eventOf(name)) parts.events.push({ ...attribute, name: eventOf(name)! });
        else if (name.startsWith('on-')) {
            fail(`there is no ${name}; there are ${Object.keys(eventNames).join(', ')} and ev-...`, line);
        } else parts.attrs.push(attribute);
    }
    return parts;
}

/** Whether neither the node nor anything below it can change. */
export function isStatic(node: MarkupNode): boolean {
    if (node.kind === 'text') return !hasCode(node.pieces);
    if (node.kind !== 'element') return false;
    return !node.attributes.some(({ pieces }) => hasCode(pieces)) && node.children.every(isStatic);
}
