import { notify } from 'zu_gui/widget/event';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';
import { HandlerResult } from 'zu_utils/util/event';

interface Props {
    /** Name of the widget to show as a close button. Without it, the whole background can be tapped. */
    widget?: string;
    /** Properties passed to `widget`. */
    content?: unknown;
    isGradients?: boolean;
}

export const forelet = new Forelet();

/** Background behind a pop-up, or close button on a pop-up. Sends "ev-closePage" when it is tapped. */
export class Close extends Widget<Props> {
    /** Stops the event, so that the elements that contain this widget don't receive the tap. */
    closePage() {
        notify(this.parentNode, 'ev-closePage');
        return HandlerResult.BREAK_OK;
    }
}
