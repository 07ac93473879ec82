import { Widget } from 'zu_gui/widget/widget';
import type { EntryProps } from '../../main';
import { read, rowsOf, textOf } from '../lines';

/** An entry's data, each key with its value in one row. */
export class JSONDisplay extends Widget<EntryProps> {
    get rows() {
        return rowsOf(read(this.props.data)).map(([key, value]) => ` ${key}: ${textOf(value)}`);
    }
}
