import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

export const arrowTipsForelet = new Forelet();

/** A finger that taps again and again. Whoever places it turns it to where it points. */
export class ArrowTips extends Widget {}
