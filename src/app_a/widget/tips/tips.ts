import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

export const forelet = new Forelet();

/** A short message that goes by itself. */
export class Tips extends Widget<{ text?: string; icon?: string }> {
    animEnd = () => this.ok?.();
}
