import { Widget } from 'zu_gui/widget/widget';

const CARDS = 30;

/** Shows the price of another star for a teacher. */
export class TeaLevelUp extends Widget {
    readonly teacher = '罗小果';
    readonly places = Array.from({ length: CARDS }, (_, i) => i);

    closePage() {
        this.ok?.();
    }
}
