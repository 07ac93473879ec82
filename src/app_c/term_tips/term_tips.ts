import { close } from 'zu_gui/main';
import { Widget } from 'zu_gui/widget/widget';

/** Announces a new day and its term. */
export class TermTips extends Widget<{ ter: number; day: number }> {
    /** A pop-up is closed by `ok`, which also runs the callback of its opener. */
    animEnd() {
        if (this.ok) this.ok();
        else close(this);
    }
}
