import { Widget } from 'zu_gui/widget/widget';

/** Which day of which term begins. */
export class TermTips extends Widget<{ ter: number; day: number }> {
    animEnd() {
        this.ok?.();
    }
}
