import { Widget } from 'zu_gui/widget/widget';
import type { EntryProps } from '../../main';
import { linesOf, read } from '../lines';

/** An entry's data, one line below the other. */
export class JSONDisplay extends Widget<EntryProps> {
    /** Whether the lines are shown. */
    displayFlag = true;

    get lines() {
        return linesOf(read(this.props.data));
    }

    trigger = () => {
        this.displayFlag = !this.displayFlag;
        this.paint();
    };
}
