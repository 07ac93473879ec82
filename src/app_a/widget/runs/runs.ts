import { Widget } from 'zu_gui/widget/widget';

/** Words and numbers stay whole. */
const PIECE = /[\w$+\-.]+ *|\n|./gu;
/** Signs that never begin a line. */
const CLOSING = /^[，。、；：？！…）》」』”’％,.;:?!)%]/;

interface Props {
    /** In turn plain and highlighted. */
    runs: string[];
    size?: number;
    color?: string;
    highlight?: string;
    /** Height of a line. */
    line?: number;
}

type Piece = { text: string; isHigh: boolean };

/** A paragraph in two styles that wraps like one text. */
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
