import { ElementTypeList } from './datastruct';
import type { Document } from './document';
import { LengthUnitType, PositionType, WhiteSpace } from './enum';
import { gui } from './gui_lib';
import { RInputText } from './inputtext';
import type { ILengthData } from './tools';

const pixels = (length: number): ILengthData => [LengthUnitType.Pixel, length];

/** A "textarea": an input of several lines. */
export class TextArea extends RInputText {
    protected override readonly multiple = true;

    constructor(document: Document) {
        super(document, ElementTypeList.textarea);
        this._span.style.whiteSpace = WhiteSpace.PreWrap;
        this._cursor.style.position = PositionType.Absolute;
    }

    /** Doesn't centre the text, so lines begin at the top. */
    protected override alignSet() {}

    /** During editing, places the cursor at the end of the text and keeps the last line visible. */
    protected override follow() {
        const { style } = this._span;
        style.marginTop = pixels(0);
        if (!this.isFocus || this.isDestroy) return;
        const [left, top] = [this._span.offsetLeft, this._span.offsetTop];
        const end = gui.text_end(this.document.uniqueID, this._span.uniqueID);
        const free = Math.min(0, this.height - 2 * top - end.y - end.height);
        style.marginTop = pixels(free);
        Object.assign(this._cursor.style, { left: pixels(left + end.x), top: pixels(top + end.y + free) });
    }
}
