import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

export const timeInfoItemForelet = new Forelet();

/** One item of the schedule. */
export class TimeInfoItem extends Widget {}
