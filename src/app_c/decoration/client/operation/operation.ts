import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import { notify } from 'zu_gui/widget/event';
import type { Addition, Facility } from '../unlock/facility_items';

interface Props {
    areaPrefix: string;
    facility: Facility;
    singleAddition: Addition[];
    taskTips: boolean;
}

/** Shows what the selected facility gives, and the button for its next level. */
export class DecorationOperation extends WidgetWithDefaults<Props> {
    closeArea() {
        notify(this.parentNode, 'ev-closeUnlock');
    }
}
