/*
 * Connects a node of the GUI engine with an object that has a DOM-like interface. Constructing an
 * element enters it in the document's `elementMap`, and the tree getters use that map to turn the
 * node ids returned by the engine back into elements. Measurements ask the document for a layout
 * first and then read the node. Events go to an `ElementEvents` object, which climbs the tree by
 * calling methods of `parentNode`. Special elements change the behaviour by overriding methods
 * that do little or nothing here.
 */
import { Attr } from './attribute';
import type { ElementTag } from './datastruct';
import type { Document } from './document';
import { ElementEvents, type GuiListener } from './element_events';
import { Display, LengthUnitType } from './enum';
import { EventTypes, type GuiEvent } from './event_base';
import { gui } from './gui_lib';
import { Style } from './style';
import { type ILengthVector2, Tools } from './tools';

/** An element of a GUI document. Wraps a node of the GUI engine. */
export class Element {
    /** The element to which this one was attached. Events bubble up to it. */
    parentNode?: Element;
    /**
     * Bit flags from `ElementState`. `ElementEvents` keeps track here of whether the pointer is
     * over the element.
     */
    state = 0;
    /**
     * This initializer runs before the constructor body, when `document` is not yet set. That
     * works because `ElementEvents` just stores the reference when it is created.
     */
    private readonly events = new ElementEvents(this);
    readonly document: Document;
    readonly uniqueID: number;
    readonly style: Style;
    readonly attributes: Attr;
    readonly tag: ElementTag | 'ele' = 'ele';
    isFocus = false;
    protected _value: unknown;
    protected _placeholder = '';
    protected _scrollLeft = 0;
    protected _scrollTop = 0;
    /**
     * Set when the scroll position changes. `ContainerElement.checkScroll` does nothing while it
     * is false.
     */
    protected changed = false;
    private classes: number[] = [];

    constructor(document: Document, uniqueID: number, tag: ElementTag) {
        this.document = document;
        this.uniqueID = uniqueID;
        this.tag = tag;
        this.style = Style.create(this);
        this.attributes = new Attr(this);
        // From here on, the tree getters can find the element by its node id. A second element for
        // the same id takes over the entry, and `layer` of the first one is then 0.
        document.elementMap[uniqueID] = this;
    }

    /** Value of an input. Other elements store a value, but don't show it. */
    get value(): unknown {
        return this._value;
    }

    set value(value: unknown) {
        this._value = value;
    }

    get placeholder(): string {
        return this._placeholder;
    }

    set placeholder(text: string) {
        this._placeholder = text;
    }

    private get doc() {
        return this.document.uniqueID;
    }

    get isDestroy(): boolean {
        return !this.document.isExist(this);
    }

    /** Depth in the tree; 0 outside it. */
    get layer(): number {
        return this.document.elementMap[this.uniqueID] === this ? gui.get_layer(this.doc, this.uniqueID) : 0;
    }

    /** Destroys the element and everything below it. */
    remove() {
        this.document.destroyElement(this);
    }

    /** Removes the element from the tree. It can be attached again. */
    delete() {
        this.document.removeElement(this);
    }

    appendChild(_child: Element): Element | undefined {
        return this;
    }

    insertBefore(_child: Element, _before?: Element): Element | undefined {
        return this;
    }

    insertAfter(_child: Element, _after?: Element): Element | undefined {
        return this;
    }

    /**
     * The engine returns a node id, and the map gives the element for it. An id without an entry
     * gives undefined, which ends loops such as the one in `ContainerElement.childNodes`.
     */
    get firstChild() {
        return this.document.elementMap[gui.first_child(this.doc, this.uniqueID)];
    }

    get lastChild() {
        return this.document.elementMap[gui.last_child(this.doc, this.uniqueID)];
    }

    get nextSibling() {
        return this.document.elementMap[gui.next_sibling(this.doc, this.uniqueID)];
    }

    get previousSibling() {
        return this.document.elementMap[gui.previous_sibling(this.doc, this.uniqueID)];
    }

    setAttribute(name: string, value: unknown) {
        this.attributes[name] = value;
    }

    getAttribute(name: string): unknown {
        return this.attributes[name];
    }

    /**
     * Assigns undefined instead of deleting the property, so removal takes the same path through
     * `Attr` as any other change.
     */
    removeAttribute(name: string) {
        this.setAttribute(name, undefined);
    }

    get className(): number[] {
        return this.classes;
    }

    /**
     * Keeps the given array itself, not a copy: a later `add_class` also appends to the caller's
     * array. On a destroyed element, neither the list nor the engine is changed.
     */
    set className(classes: number[]) {
        if (this.isDestroy) return;
        this.classes = classes;
        gui.set_class(this.doc, this.uniqueID, new Uint32Array(classes));
    }

    /**
     * Begins a new class list. `add_class` then appends the ids one by one, and `add_class_end`
     * closes the sequence, so the three must be called in this order.
     */
    add_class_start(): number {
        this.classes = [];
        return gui.add_class_start(this.doc, this.uniqueID);
    }

    /**
     * The id is recorded even if the element is destroyed; just the call to the engine is left
     * out.
     */
    add_class(id: number, index: number) {
        this.classes.push(id);
        if (!this.isDestroy) gui.add_class(this.doc, this.uniqueID, id, index);
    }

    add_class_end(token: number) {
        gui.add_class_end(this.doc, this.uniqueID, token);
    }

    /**
     * A string is handed to the document as style text, whereas a boolean chooses between `Flex`
     * and `None`.
     */
    set display(value: string | boolean) {
        if (typeof value === 'string') this.document.applyStyle(this.style, 'display', value);
        else this.style.display = value ? Display.Flex : Display.None;
    }

    enabled(value: number) {
        gui.set_enable(this.doc, this.uniqueID, value);
    }

    /**
     * The layout runs first so that the result reflects style changes made before the read. A
     * missing node throws, so code that may meet a destroyed element has to check for the node
     * beforehand.
     */
    private offset(name: 'offset_top' | 'offset_left' | 'offset_width' | 'offset_height'): number {
        this.document.layout();
        if (!gui.node_is_exist(this.doc, this.uniqueID)) throw new Error(`node is not exist!!${this.uniqueID}`);
        return gui[name](this.doc, this.uniqueID);
    }

    get offsetTop() {
        return this.offset('offset_top');
    }

    get offsetLeft() {
        return this.offset('offset_left');
    }

    get offsetWidth() {
        return this.offset('offset_width');
    }

    get offsetHeight() {
        return this.offset('offset_height');
    }

    get width() {
        return this.offsetWidth;
    }

    get height() {
        return this.offsetHeight;
    }

    /**
     * Asks for a layout on every read, so `contentWidth` followed by `contentHeight` asks twice.
     */
    private get content() {
        this.document.layout();
        return gui.content_box(this.doc, this.uniqueID);
    }

    get contentWidth() {
        return this.content.width;
    }

    get contentHeight() {
        return this.content.height;
    }

    /**
     * The scrollable size is the size of the content box. Containers compare it with `width` to
     * find how far they can scroll.
     */
    get scrollWidth() {
        return this.contentWidth;
    }

    get scrollHeight() {
        return this.contentHeight;
    }

    private get screen() {
        this.document.layout();
        return gui.offset_document(this.doc, this.uniqueID);
    }

    get screenX() {
        return this.screen.left;
    }

    get screenY() {
        return this.screen.top;
    }

    get screenW() {
        return this.screen.width;
    }

    get screenH() {
        return this.screen.height;
    }

    /** Returns position and size relative to the document, with all transforms, in layout units. */
    getBoundingClientRect() {
        // A single read of `screen` supplies all four values from the same layout. With a scale of
        // 2, a left of 100 and a width of 300 give x 50, width 150 and right 200.
        const { left, top, width, height } = this.screen;
        const { scale } = this.document;
        const x = left / scale;
        const y = top / scale;
        const w = width / scale;
        const h = height / scale;
        return { x, y, width: w, height: h, left: x, top: y, right: x + w, bottom: y + h };
    }

    get scrollLeft() {
        return this._scrollLeft;
    }

    /**
     * An unchanged value returns early, so it neither marks the element as changed nor sets the
     * style again.
     */
    set scrollLeft(value: number) {
        if (value === this._scrollLeft) return;
        this._scrollLeft = value;
        this.moveScroll();
    }

    get scrollTop() {
        return this._scrollTop;
    }

    set scrollTop(value: number) {
        if (value === this._scrollTop) return;
        this._scrollTop = value;
        this.moveScroll();
    }

    /** Stores the scroll position without moving the content. */
    setScrollLeft(value: number) {
        if (value !== this._scrollLeft) this.changed = true;
        this._scrollLeft = value;
    }

    setScrollTop(value: number) {
        if (value !== this._scrollTop) this.changed = true;
        this._scrollTop = value;
    }

    /**
     * Both axes go into one translation, so a change of one repeats the current value of the
     * other. The signs are negative because scrolling forward moves the content back: a
     * `scrollTop` of 40 shifts it by -40 pixels.
     */
    private moveScroll() {
        this.changed = true;
        const translation: ILengthVector2 = [
            [LengthUnitType.Pixel, -this._scrollLeft],
            [LengthUnitType.Pixel, -this._scrollTop],
        ];
        this.style.translate = translation;
    }

    /** Whether the element can be scrolled. Only containers can. */
    get isScrollElement() {
        return false;
    }

    /**
     * Does nothing here; containers override it to register themselves for scrolling.
     */
    activeScroll() {}

    /**
     * Climbs from this element, which may itself be the result, to the nearest one that can
     * scroll. Returns undefined if there is none up to the root.
     */
    getScrollElement(): Element | undefined {
        return this.isScrollElement ? this : this.parentNode?.getScrollElement();
    }

    setSrcFrameUv() {
        this.style.setSrcFrameUv();
    }

    /** Called after the element has left the tree, if it was passed to `addNeedDestroyElement`. */
    notifyDestroy() {}

    checkScroll() {}

    // ---- events

    addEventListener(kind: string, listener: GuiListener) {
        this.events.add(kind, listener);
    }

    removeEventListener(kind: string, listener: GuiListener) {
        this.events.remove(kind, listener);
    }

    /**
     * Calls the listeners here and then `down` of the parent, unless a listener stops the event.
     * The methods below that use `bubble` work in the same way.
     */
    down(event: GuiEvent) {
        this.events.bubble('down', event);
    }

    up(event: GuiEvent) {
        this.events.up(event);
    }

    click(event: GuiEvent) {
        this.events.bubble('click', event);
    }

    move(event: GuiEvent) {
        if (event.isOnlyBubble) Tools.log('move', 'isOnlyBubble');
        this.events.bubble('move', event);
    }

    longTap(event: GuiEvent) {
        this.events.bubble('longTap', event);
    }

    dbclick(event: GuiEvent) {
        this.events.bubble('dbclick', event);
    }

    multipointer(event: GuiEvent) {
        this.events.bubble('multipointer', event);
    }

    over(event: GuiEvent, entered: boolean): Element | undefined {
        return this.events.over(event, entered);
    }

    out(event: GuiEvent) {
        this.events.out(event);
    }

    leave(event: GuiEvent) {
        this.events.leave(event);
    }

    /**
     * Calls the listeners of this element alone; the parent is not told. The same holds for
     * `hovercancel`, `scroll`, `focus` and `blur` below.
     */
    hover(event: GuiEvent) {
        this.events.callListeners(EventTypes.hover, event);
    }

    hovercancel(event: GuiEvent) {
        this.events.callListeners(EventTypes.hovercancel, event);
    }

    scroll(event: GuiEvent) {
        this.events.callListeners(EventTypes.scroll, event);
    }

    focus(event: GuiEvent) {
        this.events.callListeners(EventTypes.focus, event);
    }

    blur(event: GuiEvent) {
        this.events.callListeners(EventTypes.blur, event);
    }

    /** Calls the scroll listeners if the event has scrolled this element. Otherwise, the parent receives the event. */
    wheel(event: GuiEvent) {
        // `ContainerElement.wheel` sets `stopPropagation` to whether it has scrolled before it
        // calls this method. An element that can't scroll leaves the flag alone, so an unused
        // event climbs until a container takes it or no parent is left.
        event.current = this;
        if (event.stopPropagation) this.scroll(event);
        else this.parentNode?.wheel(event);
    }
}
