import { ElementTypeList } from './datastruct';
import type { Document } from './document';
import { WhiteSpace } from './enum';
import { RInputText } from './inputtext';

/** A "textarea": an input of several lines. */
export class TextArea extends RInputText {
    protected override readonly multiple = true;

    constructor(document: Document) {
        super(document, ElementTypeList.textarea);
        this._span.style.whiteSpace = WhiteSpace.PreWrap;
    }

    /** Lines begin at the top. */
    protected override alignSet() {}

    protected override follow() {}
}
