/*
 * Adds scrolling, text and images to the basic element. A container keeps no scroll position of
 * its own: its first child stores it and is translated by the negated amount. A wheel event is
 * limited to the remaining content, stored on that child and shown by one translation; the base
 * class then either calls the scroll listeners or hands the event to the parent. `checkScroll`
 * corrects the position later if the content has become shorter. Text and image elements wrap
 * nodes of their own kinds and pass their content to the engine.
 */
import { type ElementTag, ElementTypeList } from './datastruct';
import type { Document } from './document';
import { Element } from './element_base';
import { LengthUnitType } from './enum';
import type { GuiEvent } from './event_base';
import { gui } from './gui_lib';

export { Element };

/** Limits a scroll distance to the content that is left in its direction. */
function stepOf(delta: number, scrolled: number, content: number, shown: number) {
    // With 300 of content, 200 shown and 80 scrolled, 20 are left: a delta of 50 becomes 20, and a
    // delta of -100 becomes -80. Content smaller than the box leaves no room instead of a negative
    // one.
    const room = Math.max(0, content - (scrolled + shown));
    return delta > 0 ? Math.min(delta, room) : Math.max(delta, -scrolled);
}

/** A "div". It scrolls by moving its first child. */
export class ContainerElement extends Element {
    /**
     * Cache for `childNodes`. A change of the children must clear it, or the getter returns the
     * old list.
     */
    private kids?: Element[];

    constructor(document: Document, uniqueID = gui.create_node(document.uniqueID), tag: ElementTag = 'div') {
        super(document, uniqueID, tag);
    }

    private get exists() {
        return gui.node_is_exist(this.document.uniqueID, this.uniqueID);
    }

    override appendChild(child: Element): Element | undefined {
        return this.insertBefore(child);
    }

    /**
     * Puts the child in front of `before`, or at the end without it. Returns this container, not
     * the child; undefined means that the container's node is gone and that nothing was changed.
     */
    override insertBefore(child: Element, before?: Element): Element | undefined {
        if (!this.exists) return undefined;
        const { uniqueID } = this.document;
        if (before) gui.insert_before(uniqueID, child.uniqueID, before.uniqueID);
        else gui.append_child(uniqueID, child.uniqueID, this.uniqueID);
        child.parentNode = this;
        this.kids = undefined;
        return this;
    }

    replaceChild() {}

    removeChild2(child: Element) {
        gui.remove_node(this.document.uniqueID, child.uniqueID);
        this.kids = undefined;
    }

    get childNodes(): Element[] {
        // An empty list counts as not cached, so a container without children asks the engine
        // again on the next read.
        if (!this.kids?.length) {
            this.kids = [];
            for (let kid = this.firstChild; kid; kid = kid.nextSibling) this.kids.push(kid);
        }
        return this.kids;
    }

    get scrollX(): number {
        return this.firstChild?.scrollLeft ?? 0;
    }

    set scrollX(value: number) {
        if (this.firstChild) this.firstChild.scrollLeft = value;
        this.changed = true;
    }

    get scrollY(): number {
        return this.firstChild?.scrollTop ?? 0;
    }

    set scrollY(value: number) {
        if (this.firstChild) this.firstChild.scrollTop = value;
        this.changed = true;
    }

    /**
     * Stores the position without moving the content, so that `wheel` can change both axes and
     * then translate once. The `scrollX` setter moves the content at once.
     */
    setScrollX(value: number) {
        this.firstChild?.setScrollLeft(value);
        this.changed = true;
    }

    setScrollY(value: number) {
        this.firstChild?.setScrollTop(value);
        this.changed = true;
    }

    private scrolls(axis: 'x' | 'y') {
        return this.attributes.scroll_path === axis || this.attributes.scroll_path === 'xy';
    }

    override get isScrollElement() {
        return this.attributes.enabled && (this.scrolls('x') || this.scrolls('y'));
    }

    /**
     * Registers or unregisters the container with the document according to `scroll_path`.
     * `enabled` plays no part here, but `isScrollElement` does check it.
     */
    override activeScroll() {
        const scrolls = this.scrolls('x') || this.scrolls('y');
        this.style.overflow = scrolls;
        if (scrolls) this.document.addScrollEle(this);
        else this.document.removeScrollEle(this);
    }

    /** Scrolls by the distance in the event. Does nothing if the element was destroyed during a drag. */
    override wheel(event: GuiEvent) {
        const { deltaX = 0, deltaY = 0 } = event;
        if ((!deltaX && !deltaY) || !this.exists) return;
        this.document.layout();
        let moved = false;
        if (this.attributes.enabled) {
            if (this.scrolls('y')) moved = this.scroll_Y(deltaY);
            // The call stands before `|| moved` because the horizontal step must run even if the
            // vertical one has already moved the content.
            if (this.scrolls('x')) moved = this.scroll_X(deltaX) || moved;
        }
        if (moved) this.moveContent();
        // The flag tells the base class whether this container used the event. At the end of the
        // content nothing moves, so the event goes on to the parent and an outer container can
        // scroll.
        event.stopPropagation = moved;
        super.wheel(event);
    }

    private moveContent() {
        const content = this.firstChild;
        if (!content) return;
        content.style.translate = [
            [LengthUnitType.Pixel, -this.scrollX],
            [LengthUnitType.Pixel, -this.scrollY],
        ];
        this.changed = true;
    }

    scroll_X(delta: number): boolean {
        const step = stepOf(delta, this.scrollX, this.scrollWidth, this.width);
        if (step) this.setScrollX(this.scrollX + step);
        return step !== 0;
    }

    scroll_Y(delta: number): boolean {
        const step = stepOf(delta, this.scrollY, this.scrollHeight, this.height);
        if (step) this.setScrollY(this.scrollY + step);
        return step !== 0;
    }

    /** Scrolls back to the end of the content after it has shrunk. */
    override checkScroll() {
        // The existence check must come before the measurements, because reading `width` or
        // `height` of a missing node throws.
        if (!this.changed || !this.exists) return;
        if (this.scrolls('x')) this.checkScrollX();
        if (this.scrolls('y')) this.checkScrollY();
        if (!this.scrolls('x') && !this.scrolls('y')) this.document.removeScrollEle(this);
    }

    checkScrollX() {
        // With 500 of content and 200 shown, the limit is 300, so a position of 450 goes back to
        // 300. The assignment below uses the setter that also moves the content.
        const maxScroll = Math.max(0, this.scrollWidth - this.width);
        if (this.scrollX > maxScroll) this.scrollX = maxScroll;
    }

    checkScrollY() {
        const maxScroll = Math.max(0, this.scrollHeight - this.height);
        if (this.scrollY > maxScroll) this.scrollY = maxScroll;
    }
}

/** A "span", which shows text. */
export class TextElement extends Element {
    private text: unknown = '';

    constructor(document: Document) {
        super(document, gui.create_text_node(document.uniqueID), ElementTypeList.SPAN);
    }

    get nodeValue(): unknown {
        return this.text;
    }

    /** Text to show. A `Uint8Array` contains UTF-8; other values are converted to strings. */
    set nodeValue(value: unknown) {
        // Null and undefined become empty text, while 0 and false are kept and shown as "0" and
        // "false".
        this.text = value ?? '';
        const { uniqueID } = this.document;
        if (this.text instanceof Uint8Array) gui.set_text_content_utf8(uniqueID, this.uniqueID, this.text);
        else gui.set_text_content(uniqueID, this.uniqueID, String(this.text));
    }

    /**
     * Focus and blur go straight to the parent, so listeners for them on the text element itself
     * are not called by these methods.
     */
    override focus(event: GuiEvent) {
        this.parentNode?.focus(event);
    }

    override blur(event: GuiEvent) {
        this.parentNode?.blur(event);
    }
}

export class ImageElement extends Element {
    constructor(document: Document) {
        super(document, gui.create_image_node(document.uniqueID), ElementTypeList.IMAGE);
    }

    set src(source: string) {
        this.style.setSrc(source);
    }
}
