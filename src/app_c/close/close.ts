import { notify } from 'zu_gui/widget/event';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';
import { HandlerResult } from 'zu_utils/util/event';

interface Props {
    /** A widget to show, and what it gets. */
    widget?: string;
    content?: unknown;
    isGradients?: boolean;
}

export const forelet = new Forelet();

/** What is tapped to close a pop-up: the ground behind it, or a button on it. */
export class Close extends Widget<Props> {
    /** The tap ends here: nothing below the pop-up hears of it. */
    closePage() {
        notify(this.parentNode, 'ev-closePage');
        return HandlerResult.BREAK_OK;
    }
}
