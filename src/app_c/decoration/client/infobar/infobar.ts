import { Widget } from 'zu_gui/widget/widget';
import type { Addition } from '../unlock/facility_items';

interface Props {
    title: string;
    lockProcess: number;
    totalAddition: Addition[];
}

const MAX_WIDTH = 4.15;

/** Shows how far a room is built, and what its facilities give in total. */
export class DecorationInfoBar extends Widget<Props> {
    override setProps(props: Props) {
        this.props = { ...this.props, ...props };
    }

    get barWidth() {
        return MAX_WIDTH * Math.min(100, this.props.lockProcess);
    }
}
