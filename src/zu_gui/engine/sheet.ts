/*
 * Forwards style classes and default styles to the GUI library under the document's ID. It keeps
 * only the names of the created classes itself, to reject duplicates and to recognise known names.
 */
import type { Document } from './document';
import type { Element } from './element';
import { gui } from './gui_lib';

/** The classes and the default style of a document. */
export class Sheet {
    textClassList: string[] = [];

    constructor(public document: Document) {}

    setNodeStyleClass(element: Element, classes: number[]) {
        gui.set_class(this.document.uniqueID, element.uniqueID, new Uint32Array(classes));
    }

    setNodeTextStyleClass(element: Element, classes: number[]) {
        this.setNodeStyleClass(element, classes);
    }

    /** `bytes` come from `encodeStyle`. */
    setDefaultStyle(bytes: Uint8Array) {
        gui.set_default_style_by_bin(this.document.uniqueID, bytes);
    }

    /**
     * Returns true for a new class. A repeated name gives a warning and undefined, and the first
     * definition stays. The name is recorded after the library call, so a call that throws leaves
     * no name behind.
     */
    createStyleClass(name: string, bytes: Uint8Array): true | undefined {
        if (this.textClassList.includes(name)) {
            console.warn(`不能重复设置 class ${name}`);
            return undefined;
        }
        gui.create_class_by_bin(this.document.uniqueID, bytes);
        this.textClassList.push(name);
        return true;
    }

    /**
     * Looks up the method by its name at run time. An unknown class or method is skipped silently;
     * either way the sheet is returned for chaining.
     */
    setTextStyleClass(name: string, method: string, value: unknown) {
        const call = (this as unknown as Record<string, unknown>)[method];
        if (this.textClassList.includes(name) && typeof call === 'function') call.call(this, name, value);
        return this;
    }

    getClass(id: number) {
        return gui.get_class(this.document.uniqueID, id);
    }
}
