import { Display } from '../display';
import { read, rowsOf, textOf } from '../lines';

/** Shows one row for each key of an entry's data. */
export class JSONDisplay extends Display {
    get rows() {
        return rowsOf(read(this.props.data)).map(([key, value]) => ` ${key}: ${textOf(value)}`);
    }
}
