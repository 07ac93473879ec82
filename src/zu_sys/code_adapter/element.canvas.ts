/** Replaces a DOM element on hosts without a page. Only stores its attributes. */
export class HTMLElement {
    [name: string]: unknown;
    style: Record<string, string> = {};

    setAttribute(name: string, value: unknown) {
        this[name] = value;
    }

    getAttribute(name: string) {
        return this[name];
    }

    setAttributeNS(_space: string | null, name: string, value: unknown) {
        this.setAttribute(name, value);
    }

    getAttributeNS(_space: string | null, name: string) {
        return this.getAttribute(name);
    }
}

export class HTMLCanvasElement extends HTMLElement {}
