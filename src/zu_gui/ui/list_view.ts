/*
 * Hides the scroll direction from the list widgets: one flag selects either the Y and height
 * values or the X and width values of an element. The two elements are looked up once, at
 * construction, while scroll position, sizes and items are read afresh on each access.
 */
import type { ContainerElement, Element } from 'zu_gui/engine/element';
import { getRealNode } from 'zu_gui/widget/real_node';
import type { Widget } from 'zu_gui/widget/widget';

/** Measures a list along its scroll direction. `view` is the visible part, `box` the whole content. */
export class ListView {
    readonly view: ContainerElement;
    readonly box: ContainerElement;

    constructor(
        widget: Widget,
        private readonly isVertical: boolean,
    ) {
        this.view = getRealNode(widget.tree) as ContainerElement;
        // The items must be direct children of the first child of the widget's root element.
        this.box = this.view.firstChild as ContainerElement;
    }

    get scroll() {
        return this.isVertical ? this.view.scrollY : this.view.scrollX;
    }

    set scroll(value: number) {
        if (this.isVertical) this.view.scrollY = value;
        else this.view.scrollX = value;
    }

    get length() {
        return this.lengthOf(this.view);
    }

    get contentLength() {
        return this.lengthOf(this.box);
    }

    get items(): Element[] {
        const items: Element[] = [];
        for (let item = this.box.firstChild; item; item = item.nextSibling) items.push(item);
        return items;
    }

    lengthOf({ offsetWidth, offsetHeight }: Element) {
        return this.isVertical ? offsetHeight : offsetWidth;
    }

    /**
     * Subtracting the scroll position gives the place in the view: with an offset of 2000 and a
     * scroll of 1950, the item starts 50 units into it.
     */
    startOf({ offsetLeft, offsetTop }: Element) {
        return this.isVertical ? offsetTop : offsetLeft;
    }
}
