import { Widget } from 'zu_gui/widget/widget';
import type { EntryProps } from '../../main';

/** Shows data, with a button that reads it again. */
export class JSONUpdateInitiative extends Widget<EntryProps> {
    update = () => {
        this.props.data = (this.props.func as () => unknown)();
        this.paint();
    };

    get shown() {
        return { ...this.props, updateCall: this.update };
    }
}
