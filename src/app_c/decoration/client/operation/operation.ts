import { notify } from 'zu_gui/widget/event';
import { Widget } from 'zu_gui/widget/widget';
import type { Addition, Facility } from '../unlock/facility_items';

interface Props {
    areaPrefix: string;
    facility: Facility;
    singleAddition: Addition[];
    taskTips: boolean;
}

/** Shows what the selected facility gives, and the button for its next level. */
export class DecorationOperation extends Widget<Props> {
    override setProps(props: Props) {
        this.props = { ...this.props, ...props };
    }

    closeArea() {
        notify(this.parentNode, 'ev-closeUnlock');
    }
}
