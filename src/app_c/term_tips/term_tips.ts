import { close } from 'zu_gui/main';
import { Widget } from 'zu_gui/widget/widget';

/** Which day of which term begins. */
export class TermTips extends Widget<{ ter: number; day: number }> {
    /** Opened as a pop-up it answers whoever waits for its end. */
    animEnd() {
        if (this.ok) this.ok();
        else close(this);
    }
}
