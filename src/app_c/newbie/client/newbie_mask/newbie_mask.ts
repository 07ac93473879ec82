import { register } from 'app_a/util/notice';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

declare module 'zu_utils/util/reach' {
    interface Reachable {
        'app_c/newbie/client/newbie_mask/newbie_mask': typeof import('app_c/newbie/client/newbie_mask/newbie_mask');
    }
}

export const WIDGET_NAME = 'app_c-newbie-client-newbie_mask-newbie_mask';

interface Props {
    /** Whether the mask is black and fades in. */
    isAnim?: boolean;
    isDeep?: boolean;
    txt?: string;
    color?: string;
    stroke?: boolean;
}

export const newbieMaskForelet = new Forelet();

/** Blocks taps on the school while a guide shows something. */
export class NewbieMask extends Widget<Props> {
    close() {
        this.ok?.();
    }
}

/** Closes all masks: a guide that has started again may have opened a second one. */
export function closeMaskPage() {
    for (const mask of [...newbieMaskForelet.widgets]) (mask as NewbieMask).close();
}

register('closeMask', closeMaskPage);
