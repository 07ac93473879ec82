/*
 * Holds the attributes of one element and passes writes to some of them on to the element, its
 * document or the GUI engine. Values may arrive as text, so most setters convert them before they
 * store or forward them. The three cell attributes are stored first, and the element then sets its
 * source frame anew. Names without an accessor here are plain properties, which the index
 * signature allows.
 */
import type { Element } from './element';
import { EnabledTypes } from './enum';
import { gui } from './gui_lib';
import { type IClip, Tools } from './tools';

/**
 * The text '0.5, 1, 2' becomes [0.5, 1, 2]. A list is copied, so later changes to the caller's
 * array don't reach the stored one.
 */
const numbersOf = (value: unknown): number[] =>
    typeof value === 'string' ? value.replace(/\s/g, '').split(',').map(Number) : Array.from(value as number[]);

/** Attributes of an element. Some of those declared here also change the element when they are set. */
export class Attr {
    [name: string]: unknown;
    private _sendsNext = false;
    private _enabled = true;
    private _placeholder = '';
    private _path?: string;
    private _hsi?: number[];
    private _cellId?: number;
    private _cellWidth?: number;
    private _cellHeight?: number;
    private readonly _element!: Element;

    constructor(element: Element) {
        Object.defineProperty(this, '_element', { value: element });
    }

    /** Whether events on this element are also passed to the 3D scene behind the GUI. */
    get isSendNextLayer(): boolean {
        return this._sendsNext;
    }
    set isSendNextLayer(value: unknown) {
        // Only the texts '1' and 'true' switch this on.
        this._sendsNext = value === '1' || value === 'true';
    }

    get enabled(): boolean {
        return this._enabled;
    }
    set enabled(value: unknown) {
        // Only false and 'false' disable the element. A missing value, 0 or an empty text enables
        // it.
        this._enabled = value !== false && value !== 'false';
        this._element.enabled(this._enabled ? EnabledTypes.auto : EnabledTypes.none);
    }

    get scroll_path(): string | undefined {
        return this._path;
    }
    set scroll_path(value: string | undefined) {
        this._path = value;
        this._element.activeScroll();
    }

    /**
     * The value is ignored: each write asks the GUI engine to update the text of this node.
     */
    set keeptransform(_value: unknown) {
        gui.force_update_text(this._element.document.uniqueID, this._element.uniqueID);
    }

    set value(value: unknown) {
        this._element.value = value;
    }

    get hsi(): string {
        return this._hsi?.join(',') ?? '';
    }
    set hsi(value: string | number[] | undefined) {
        // Without a value, the image keeps its own colours.
        this._hsi = value ? numbersOf(value) : undefined;
        // Without a value, the filter is reset to 0, 0, 0, while the getter returns an empty text.
        const [h, s, i] = this._hsi ?? [0, 0, 0];
        gui.set_filter_hsi(this._element.document.uniqueID, this._element.uniqueID, h, s, i);
    }

    get imageClip(): IClip | undefined {
        return this._element.style._imageClip;
    }
    set imageClip(value: string | IClip | undefined) {
        // applyStyle parses a text if there is a parser for this name, and the getter reads the
        // result back from the style.
        this._element.document.applyStyle(this._element.style, 'imageClip', value);
    }

    get borderImageClip(): IClip | undefined {
        return this._element.style._borderImageClip;
    }
    set borderImageClip(value: string | IClip | undefined) {
        this._element.document.applyStyle(this._element.style, 'borderImageClip', value);
    }

    get cellId(): number | undefined {
        return this._cellId;
    }
    set cellId(value: unknown) {
        this._cellId = this.cell(value);
        this._element.setSrcFrameUv();
    }

    get cellWidth(): number | undefined {
        return this._cellWidth;
    }
    set cellWidth(value: unknown) {
        this._cellWidth = this.cell(value);
        this._element.setSrcFrameUv();
    }

    get cellHeight(): number | undefined {
        return this._cellHeight;
    }
    set cellHeight(value: unknown) {
        this._cellHeight = this.cell(value);
        this._element.setSrcFrameUv();
    }

    /**
     * Number would turn null or an empty text into 0, so missing values are sorted out first and
     * stay apart from a real 0.
     */
    private cell(value: unknown) {
        return Tools.noValue(value) ? undefined : Number(value);
    }

    get placeholder(): string {
        return this._placeholder;
    }
    set placeholder(value: unknown) {
        // String would turn a missing value into a word such as 'undefined', which would then show
        // up as the placeholder.
        this._placeholder = Tools.noValue(value) ? '' : String(value);
        this._element.placeholder = this._placeholder;
    }
}
