import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import type { Addition } from '../unlock/facility_items';

interface Props {
    title: string;
    lockProcess: number;
    totalAddition: Addition[];
}

const MAX_WIDTH = 4.15;

/** Shows how far a room is built, and what its facilities give in total. */
export class DecorationInfoBar extends WidgetWithDefaults<Props> {
    get barWidth() {
        return MAX_WIDTH * Math.min(100, this.props.lockProcess);
    }
}
