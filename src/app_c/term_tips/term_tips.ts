import { close } from 'zu_gui/main';
import { Widget } from 'zu_gui/widget/widget';

/** Announces a new day and its term. */
export class TermTips extends Widget<{ ter: number; day: number }> {
    /** Closes the announcement. If it is a pop-up, `ok` does so and also runs the opener's callback. */
    animEnd() {
        if (this.ok) this.ok();
        else close(this);
    }
}
