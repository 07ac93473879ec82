import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

export const forelet = new Forelet();

/** Short message that closes by itself. */
export class Tips extends Widget<{ text?: string; icon?: string }> {
    /** Row of the message: the first one that is free or shows the same text. */
    line = 0;

    override create() {
        const shown = new Map((forelet.widgets as Tips[]).map(({ line, props }) => [line, props.text]));
        while (shown.has(this.line) && shown.get(this.line) !== this.props.text) this.line++;
        super.create();
    }

    animEnd = () => this.ok?.();
}
