import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

export const arrowTipsForelet = new Forelet();

/** A finger that taps repeatedly. Parent templates rotate it towards the target. */
export class ArrowTips extends Widget {}
