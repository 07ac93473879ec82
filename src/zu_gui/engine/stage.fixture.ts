import { loadFlex } from 'engine/gui/shared/flex';
import { vi } from 'vitest';
import { Document, type DocumentOptions } from './document';
import type { ContainerElement, Element, TextElement } from './element';

await loadFlex();

/** Creates a document that draws nothing, with 1000 × 1000 units by default. */
export function stage(options: DocumentOptions = {}, width = 1000, height = 1000) {
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    return new Document(width, height, null, options);
}

/** Creates an element with styles and adds it to a parent, by default to the document's body. */
export function add<T extends Element = ContainerElement>(
    document: Document,
    styles: Record<string, string> = {},
    parent: Element = document.body,
    tag = 'div',
): T {
    const element = document.createElement(tag) as T;
    for (const [name, text] of Object.entries(styles)) document.applyStyle(element.style, name, text);
    parent.appendChild(element);
    return element;
}

export function addText(document: Document, content: string, styles: Record<string, string> = {}, parent?: Element) {
    const element = add<TextElement>(document, styles, parent, 'span');
    element.nodeValue = content;
    return element;
}

/** Styles of a box with this position and size. */
export const at = (left: number, top: number, width: number, height: number) => ({
    position: 'absolute',
    left: `${left}px`,
    top: `${top}px`,
    width: `${width}px`,
    height: `${height}px`,
});
