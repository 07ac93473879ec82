import type { Ink } from './color';
import type { Face, Fonts } from './fonts';
import type { Gradient } from './gradient';

export type Shadow = { x: number; y: number; blur: number; spread: number; color: Ink };

/** Characters from `first` to `end` (exclusive). */
export type Line = { first: number; end: number; width: number };

const WHITE = { normal: 0, nowrap: 1, preWrap: 2, pre: 3, preLine: 4 };

const closing = /[\u00a0，。！？、；：）》」』】〉”’…—～·,.!?;:)\]}%]/;
const opening = /[\u00a0（《「『【〈“‘([{]/;
/** Spaces and line breaks at both ends of a text. Ideographic and no-break spaces are content, so they stay. */
const ENDS = /^[ \n]+|[ \n]+$/g;
const wide = /[\u2e80-\u9fff\uf900-\uffef]|[\ud800-\udfff]/;

/**
 * Whether a line may break between two characters. Chinese breaks anywhere except before closing punctuation, after
 * opening punctuation and at no-break spaces.
 */
function breaks(before: string, after: string) {
    if (before === ' ' || before === '-') return after !== ' ';
    if (closing.test(after) || opening.test(before)) return false;
    return wide.test(before) || wide.test(after);
}

/** Tolerance by which a line may be too wide: the layout library calculates with 32-bit numbers. */
const SLACK = 0.05;
const NORMAL_LINE = 1.25;

/** A text with its look, its characters and its lines. */
export class Text {
    content = '';
    family = '';
    size = 16;
    weight = 500;
    style = 0;
    color: Ink = 0xff000000;
    gradient: Gradient | null = null;
    strokeWidth = 0;
    strokeColor: Ink = 0xff000000;
    shadow: Shadow | null = null;
    align = 0;
    indent = 0;
    letterSpacing = 0;
    wordSpacing = 0;
    /** 0 stands for `NORMAL_LINE` times the font size. */
    lineHeight = 0;
    whiteSpace = WHITE.normal;

    chars: string[] = [];
    /** Start of each character if the text were on one line, and the end of the last one. */
    private pens: number[] = [0];
    private face: Face | null = null;
    private epoch = -1;
    private lines: Line[] = [];
    private linesFor = -1;

    constructor(private fonts: Fonts) {}

    get line() {
        return this.lineHeight || this.size * NORMAL_LINE;
    }

    /** Called after a change that can affect the layout: the text is measured again when needed. */
    reset() {
        this.epoch = -1;
    }

    getFace(): Face {
        this.measure();
        return this.face!;
    }

    /** Width of the text without wrapping: that of its widest line. */
    get naturalWidth() {
        return this.breakInto(Number.POSITIVE_INFINITY).reduce((most, line) => Math.max(most, line.width), 0);
    }

    /** Height of the lines from the last `breakInto`; 0 for an empty text. */
    get height() {
        return this.content ? this.lines.length * this.line : 0;
    }

    widthOf(char: string) {
        const space = char === ' ' ? this.wordSpacing : 0;
        return this.face!.outline(char).advance * this.size + this.letterSpacing + space;
    }

    private measure() {
        if (this.epoch === this.fonts.epoch) return;
        this.epoch = this.fonts.epoch;
        this.linesFor = -1;
        this.face = this.fonts.face(this.family, this.weight, this.style);
        this.chars = Array.from(this.normalizeBlanks());
        this.pens.length = 1;
        let pen = 0;
        for (const char of this.chars) {
            if (char !== '\n') pen += this.widthOf(char);
            this.pens.push(pen);
        }
    }

    private normalizeBlanks() {
        const text = this.content.replace(/\r\n?/g, '\n').replace(/\t/g, ' ');
        if (this.whiteSpace === WHITE.pre || this.whiteSpace === WHITE.preWrap) return text;
        if (this.whiteSpace === WHITE.preLine)
            return text
                .replace(/ *\n */g, '\n')
                .replace(/ +/g, ' ')
                .replace(ENDS, '');
        return text.replace(/[ \n]+/g, ' ').replace(ENDS, '');
    }

    breakInto(room: number): Line[] {
        this.measure();
        if (this.whiteSpace === WHITE.nowrap || this.whiteSpace === WHITE.pre) room = Number.POSITIVE_INFINITY;
        if (this.linesFor === room) return this.lines;
        // unwrapped lines stay valid if they all fit
        if (this.linesFor === Number.POSITIVE_INFINITY && this.lines.every((line) => line.width <= room + SLACK)) {
            return this.lines;
        }
        this.linesFor = room;
        this.lines = this.wrap(room);
        return this.lines;
    }

    private wrap(room: number): Line[] {
        const { chars, pens } = this;
        const lines: Line[] = [];
        let first = 0;
        let breakPoint = 0;
        const indent = () => (lines.length ? 0 : this.indent);
        const cut = (end: number, next: number) => {
            let last = end;
            while (last > first && chars[last - 1] === ' ' && this.whiteSpace !== WHITE.pre) last--;
            lines.push({ first, end: last, width: pens[last] - pens[first] + indent() });
            first = next;
            breakPoint = next;
        };
        for (let i = 0; i < chars.length; i++) {
            if (chars[i] === '\n') {
                cut(i, i + 1);
                continue;
            }
            if (i > first && breaks(chars[i - 1], chars[i])) breakPoint = i;
            const width = pens[i + 1] - pens[first] + indent() - this.letterSpacing;
            if (width > room + SLACK && i > first && chars[i] !== ' ')
                cut(breakPoint > first ? breakPoint : i, breakPoint > first ? breakPoint : i);
        }
        cut(chars.length, chars.length);
        return lines;
    }

    penOf(at: number) {
        return this.pens[at];
    }
}
