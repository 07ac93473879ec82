/*
 * Implements a text input as a container with two children: a text element that shows the value,
 * its dots or the placeholder, and a narrow cursor behind it. Text arrives either through the
 * `value` setter or from the host's keyboard through `typed`; both lead to `changeValue`, which
 * redraws and then notifies the change listeners. The focus starts editing in `active`, and
 * `blur`, `complete`, `remove` or `notifyDestroy` ends it. `isFocus` is the shared state that
 * decides whether this input may use the keyboard, so it is set before the cursor is shown and
 * cleared before the text is drawn for the last time.
 */
import * as Keyboard from 'zu_sys/native/device/keyboard';
import { now } from 'zu_utils/lang/time';
import type { ListenerList } from 'zu_utils/util/event';
import { type ElementTag, ElementTypeList } from './datastruct';
import type { Document } from './document';
import { ContainerElement, type Element, TextElement } from './element';
import type { GuiListener } from './element_events';
import { AlignContent, AlignItems, Display, LengthUnitType, WhiteSpace } from './enum';
import { EventTypes, type GuiEvent, ListenerListMgr } from './event_base';
import { gui } from './gui_lib';
import { Style } from './style';
import type { IColor } from './tools';

const CURSOR: IColor = [0xee / 255, 0xee / 255, 0xee / 255, 1];
const CURSOR_WIDTH = 3;
/** Height of the cursor until a font size is set. */
const CURSOR_HEIGHT = 18;

/** Properties that style the text and not the box around it. */
const textStyles = [
    ...['fontFamily', 'fontSize', 'fontStyle', 'fontWeight', 'color', 'textAlign', 'textIndent'],
    ...['textShadow', 'textStroke', 'textGradient', 'whiteSpace', 'wordSpacing'],
] as const;

/** Style of a text input. Passes the properties in `textStyles` on to the text element. */
export class InputStyle extends Style {
    constructor(
        element: Element,
        readonly span: TextElement,
        readonly cursor: Element,
    ) {
        // `span` and `cursor` are assigned only after this call returns, so the text setters below
        // can't work during the base constructor.
        super(element);
    }

    remove() {}
}

for (const name of textStyles) {
    // Redirects an assignment on the input's style to the text element. Font size and colour also
    // shape the cursor: a `fontSize` of 24 makes it 24 pixels high. An empty value resets the text
    // only, and the cursor keeps its last height or colour.
    Object.defineProperty(InputStyle.prototype, name, {
        configurable: true,
        set(this: InputStyle, value: never) {
            this.span.style[name as 'fontSize'] = value;
            if (name === 'fontSize' && value) this.cursor.style.height = [LengthUnitType.Pixel, value];
            if (name === 'color' && value) this.cursor.style.backgroundColor = value;
        },
    });
}

/** An "input". Shows a text that is edited with the host's keyboard. */
export class RInputText extends ContainerElement {
    protected override _value = '';
    protected _display = '';
    protected readonly multiple: boolean = false;
    protected _maxLength = 100;
    /**
     * True between press and release. Lets `drawSpan` replace the placeholder before the input has
     * the focus.
     */
    private _hasDown = false;
    protected _span: TextElement;
    protected _cursor: Element;
    private changeListener?: ListenerList<GuiEvent>;
    /** Whether the document will call `notifyDestroy` when this input leaves the tree. */
    private isWatched = false;

    /**
     * The text is appended before the cursor, so that the cursor follows it in the layout. Both
     * must exist before `InputStyle` is created, and `InputStyle` must be in place before the box
     * is styled.
     */
    constructor(document: Document, tag: ElementTag = ElementTypeList.input) {
        super(document, gui.create_node(document.uniqueID), tag);
        this._span = this.createSpan();
        this._cursor = this.createCursor();
        (this as { style: Style }).style = new InputStyle(this, this._span, this._cursor);
        this.style.overflow = true;
        this.alignSet();
    }

    private createSpan() {
        const span = new TextElement(this.document);
        // Keeps spaces and line breaks as they were typed.
        span.style.whiteSpace = WhiteSpace.Pre;
        this.appendChild(span);
        return span;
    }

    private createCursor() {
        const cursor = new ContainerElement(this.document);
        cursor.style.backgroundColor = CURSOR;
        cursor.style.width = [LengthUnitType.Pixel, CURSOR_WIDTH];
        cursor.style.height = [LengthUnitType.Pixel, CURSOR_HEIGHT];
        cursor.style.display = Display.None;
        this.appendChild(cursor);
        return cursor;
    }

    protected alignSet() {
        this.style.alignItems = AlignItems.Center;
        this.style.alignContent = AlignContent.Center;
    }

    override get value(): string {
        return this._value;
    }

    /**
     * Tells the keyboard about a text set by the program while it is open. `typed` calls
     * `changeValue` directly instead, so typed text isn't echoed. The keyboard receives `_value`
     * after clipping.
     */
    override set value(value: unknown) {
        this.changeValue(value);
        if (this.isFocus) Keyboard.update({ value: this._value });
    }

    /** Shows the text again if the attribute affects it, since attributes may be set after the text. */
    override setAttribute(name: string, value: unknown) {
        super.setAttribute(name, value);
        if (name === 'type' || name === 'maxLength') this.drawSpan();
    }

    changeText(text: string) {
        this.value = text;
    }

    resetText(text: string) {
        this.value = text;
    }

    override get placeholder(): string {
        return this._placeholder;
    }

    /**
     * Notifies the change listeners as well, even though the value stays the same.
     */
    override set placeholder(text: unknown) {
        this._placeholder = String(text ?? '');
        this.drawSpan();
        this.change();
    }

    /**
     * Null and undefined become an empty text. Drawing comes before the notification because
     * `drawSpan` also clips `_value`, so listeners read the clipped text.
     */
    changeValue(value: unknown) {
        const text = String(value ?? '');
        const isNew = text !== this._value;
        if (isNew) this._value = text;
        // A new text is forced, since typing may empty the input after `_hasDown` was reset, and
        // the placeholder would then appear during editing.
        this.drawSpan(isNew);
        if (isNew) this.change();
    }

    /** Shows the value, or the placeholder if the input is empty and not pressed. `force` always shows the value. */
    drawSpan(force = false) {
        if (force || this._hasDown || this._value) {
            this.clipLength();
            this._display = this.checkPassWord();
        } else this._display = this._placeholder;
        this._span.nodeValue = this._display;
        // Has to come after the text was set, because it measures the new text.
        this.follow();
    }

    protected clipLength() {
        const maxLength = Number.parseInt(String(this.attributes.maxLength), 10);
        // A missing attribute is parsed as NaN, which fails the comparison and leaves the text
        // unlimited. Spreading splits by code points, so an emoji isn't cut in half: a limit of 3
        // turns '一二三四' into '一二三'.
        if (maxLength >= 0) this._value = [...this._value].slice(0, maxLength).join('');
    }

    protected checkPassWord() {
        return this.attributes.type === 'password' ? '•'.repeat([...this._value].length) : this._value;
    }

    /** During editing, keeps the end of a long text visible; afterwards, its start. */
    protected follow() {
        const { style } = this._span;
        // The old margin would distort the measurement, so it is reset first.
        style.marginLeft = [LengthUnitType.Pixel, 0];
        // Measuring a destroyed node throws, so this check must stay ahead of the widths and
        // offsets.
        if (!this.isFocus || this.isDestroy) return;
        // The cursor's offset marks the end of the text. With a width of 400, a text starting at 0
        // and a cursor at 500, `free` is 400 - 0 - 500 - 3 = -103, and this negative margin pulls
        // the cursor back to 397, inside the box.
        const free = this.width - this._span.offsetLeft - this._cursor.offsetLeft - CURSOR_WIDTH;
        if (free < 0) style.marginLeft = [LengthUnitType.Pixel, free];
    }

    change() {
        // No pointer causes this event, so the coordinates are 0 and the pointer ID is -1.
        // Listeners find the new text in `source.value`.
        const event = {
            type: EventTypes.change,
            source: this,
            current: this,
            ...{ x: 0, y: 0, lastX: 0, lastY: 0, deltaX: 0, deltaY: 0 },
            pointerType: EventTypes.wheel,
            pointerID: -1,
            isPrimary: true,
            stopPropagation: false,
            preventDefault: false,
            pointers: [],
            path: [],
            timeStamp: undefined,
            timeNow: undefined,
        };
        this.changeListener?.notify(event as unknown as GuiEvent);
    }

    override addEventListener(kind: string, listener: GuiListener) {
        if (kind !== EventTypes.change) return super.addEventListener(kind, listener);
        // Change listeners have a list of their own, created with the first listener.
        // `removeEventListener` has to make the same distinction.
        this.changeListener ??= ListenerListMgr.create<GuiEvent>();
        this.changeListener.add(listener);
    }

    override removeEventListener(kind: string, listener: GuiListener) {
        if (kind === EventTypes.change) this.changeListener?.remove(listener);
        else super.removeEventListener(kind, listener);
    }

    clearListener() {
        if (this.changeListener) ListenerListMgr.recycle(this.changeListener);
        // Drops the reference to the recycled list, which may be handed to another owner.
        this.changeListener = undefined;
    }

    /** Stops the event, so that the elements around the input aren't pressed too. */
    override down(event: GuiEvent) {
        // Must be set before `drawSpan`, which otherwise would keep showing the placeholder of an
        // empty input.
        this._hasDown = true;
        event.stopPropagation = true;
        super.down(event);
        this.drawSpan();
    }

    override up(event: GuiEvent) {
        // Doesn't stop the event as `down` does, since the press may have begun on another element
        // that still needs its release.
        event.isOnlyBubble = true;
        this._hasDown = false;
        super.up(event);
    }

    override focus(event: GuiEvent) {
        super.focus(event);
        this.active();
    }

    override blur(event: GuiEvent) {
        // Runs while `isFocus` is still true, as `cacel` does nothing without the focus and the
        // keyboard would stay open.
        this.cacel();
        super.blur(event);
    }

    active() {
        // `follow` and `typed` both return early without the focus, so it is set before anything
        // else.
        this.isFocus = true;
        const { multiple, attributes, _value: defaultValue, _maxLength: maxLength } = this;
        Keyboard.show({ maxLength, defaultValue, multiple, attribute: attributes });
        Keyboard.onInput(this.typed);
        Keyboard.onComplete(this.complete);
        console.warn('keyBoard OK');
        this.renderCursor();
        // Registers once. `notifyDestroy` resets the flag, so a later focus registers again.
        if (!this.isWatched) this.document.addNeedDestroyElement(this);
        this.isWatched = true;
    }

    /**
     * An arrow function, so that `this` survives being passed as a callback. Input that arrives
     * after editing has ended is ignored.
     */
    private typed = ({ value }: { value: string }) => {
        if (this.isFocus) this.changeValue(value);
    };

    /** Ends editing and hides the keyboard. Does nothing without the focus: another input may be using the keyboard. */
    cacel() {
        if (!this.isFocus) return;
        Keyboard.hide({});
        this.hiddenCursor();
    }

    /**
     * Called when the keyboard reports completion. Unlike `cacel`, it doesn't hide the keyboard,
     * and it builds the blur event itself because no pointer event is at hand.
     */
    complete = () => {
        if (!this.isFocus) return;
        this.hiddenCursor();
        const event = { type: EventTypes.blur, source: this, current: this, timeStamp: now() };
        super.blur({ ...event, stopPropagation: false, preventDefault: false } as unknown as GuiEvent);
    };

    private renderCursor() {
        // The cursor must take part in the layout before `follow` reads its offset.
        this._cursor.style.display = Display.Flex;
        this.follow();
    }

    private hiddenCursor() {
        // Cleared before drawing, so that `follow` leaves the margin at 0 and the start of the
        // text is visible again.
        this.isFocus = false;
        this._cursor.style.display = Display.None;
        this.drawSpan();
    }

    override remove() {
        // Ends editing while the nodes still exist.
        this.cacel();
        super.remove();
    }

    override notifyDestroy() {
        this.isWatched = false;
        this.cacel();
        // An input that was only taken out of the tree keeps its listeners.
        if (this.isDestroy) this.clearListener();
    }
}
