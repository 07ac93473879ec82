import { Display } from '../display';
import { read, rowsOf, textOf } from '../lines';

/** An entry's data, each key with its value in one row. */
export class JSONDisplay extends Display {
    get rows() {
        return rowsOf(read(this.props.data)).map(([key, value]) => ` ${key}: ${textOf(value)}`);
    }
}
