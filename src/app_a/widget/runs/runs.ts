import { Widget } from 'zu_gui/widget/widget';

/** Matches what a line break can't split: a word, a number or a single character. */
const PIECE = /[\w$+\-.]+ *|\n|./gu;
/** Punctuation that can't begin a line. */
const CLOSING = /^[，。、；：？！…）》」』”’％,.;:?!)%]/;

interface Props {
    /** Texts that are alternately plain and highlighted. */
    runs: string[];
    size?: number;
    color?: string;
    highlight?: string;
    /** Line height. */
    line?: number;
}

type Piece = { text: string; isHigh: boolean };

/** Paragraph in two styles that wraps like a single text. */
export class Runs extends Widget<Props> {
    get pieces(): Piece[] {
        const pieces: Piece[] = [];
        this.props.runs.forEach((run, i) => {
            for (const text of run.match(PIECE) ?? []) {
                const last = pieces.at(-1);
                if (last && CLOSING.test(text)) last.text += text;
                else pieces.push({ text, isHigh: i % 2 === 1 });
            }
        });
        return pieces;
    }
}
