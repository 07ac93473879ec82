import { Widget } from 'zu_gui/widget/widget';
import type { Addition } from '../unlock/facility_items';

interface Props {
    title: string;
    lockProcess: number;
    totalAddition: Addition[];
}

const OPENING = { hour: 6, minute: 30 };
const MOST_WIDTH = 4.15;

const twoDigits = (value: number) => String(value).padStart(2, '0');

/** How far a room is built, and what all in it gives. */
export class DecorationInfoBar extends Widget<Props> {
    readonly opening = `${twoDigits(OPENING.hour)}:${twoDigits(OPENING.minute)}${OPENING.hour < 12 ? 'AM' : 'PM'}`;

    override setProps(props: Props) {
        this.props = { ...this.props, ...props };
    }

    get barWidth() {
        return MOST_WIDTH * Math.min(100, this.props.lockProcess);
    }
}
