import { loadFlex } from 'engine/gui/shared/flex';
import { Document, type DocumentOptions } from 'zu_gui/engine/document';
import type { Element, TextElement } from 'zu_gui/engine/element';
import { MathTools } from 'zu_gui/engine/math_tools';
import { init } from 'zu_utils/res/res_load';

/** Element as a list: tag, styles by name, and its text or children. */
export type Node = [tag: string, styles: Record<string, string>, ...content: (Node | string)[]];

/** Creates an element with all its children from a `Node`. */
export function build(document: Document, parent: Element, [tag, styles, ...content]: Node): Element {
    const element = document.createElement(tag)!;
    for (const [name, value] of Object.entries(styles)) document.applyStyle(element.style, name, value);
    parent.appendChild(element);
    for (const part of content) {
        if (typeof part === 'string') (element as TextElement).nodeValue = part;
        else build(document, element, part);
    }
    return element;
}

/** Opens a document on the page's canvas, which has `scale` pixels for each pixel of the layout. */
export function open(width: number, height: number, scale = 1, options: DocumentOptions = {}) {
    const canvas = window.document.querySelector('canvas')!;
    const [across, down] = options.isRotate ? [height, width] : [width, height];
    canvas.width = Math.round(across * scale);
    canvas.height = Math.round(down * scale);
    canvas.style.width = `${canvas.width / devicePixelRatio}px`;
    const gl = canvas.getContext('webgl', {
        alpha: false,
        stencil: true,
        antialias: false,
        preserveDrawingBuffer: true,
    })!;
    const document = new Document(width, height, gl, {
        viewPortWidth: width * scale,
        viewPortHeight: height * scale,
        ...options,
    });
    for (const family of ['Title', 'Body']) document.addFontFace(family, family);
    return document;
}

/** Loads what a page needs before its first document. */
export async function prepare() {
    await loadFlex();
    init();
    MathTools.Init();
    for (const [name, file] of [
        ['Title', 'title'],
        ['Body', 'body'],
    ]) {
        const font = new FontFace(name, `url(/content/fonts/${file}.woff2)`, { weight: '100 900' });
        window.document.fonts.add(await font.load());
    }
}
