import { Widget } from 'zu_gui/widget/widget';
import type { Addition } from '../unlock/facility_items';

interface Props {
    title: string;
    hours?: string;
    lockProcess: number;
    totalAddition: Addition[];
}

/** When the school opens, and with it the rooms that have no hours of their own. */
const OPENING = '06:30AM';
const MAX_WIDTH = 4.15;

/** How far a room is built, and what all in it gives. */
export class DecorationInfoBar extends Widget<Props> {
    override setProps(props: Props) {
        this.props = { ...this.props, ...props };
    }

    get opening() {
        return this.props.hours || OPENING;
    }

    get barWidth() {
        return MAX_WIDTH * Math.min(100, this.props.lockProcess);
    }
}
