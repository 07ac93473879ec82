import type { ScheduleItem } from 'app_c/school_state/school_state';
import type { ContainerElement } from 'zu_gui/engine/element';
import { Forelet } from 'zu_gui/widget/forelet';
import { getRealNode } from 'zu_gui/widget/painter';
import { Widget } from 'zu_gui/widget/widget';

const ROW = 199;

export const progressiveForelet = new Forelet();

/** Scrollable schedule of the whole day. It opens at the current item. */
export class Progressive extends Widget<{ schedule: ScheduleItem[]; scroll: number }> {
    override firstPaint() {
        super.firstPaint();
        const list = getRealNode(this.tree) as ContainerElement | undefined;
        if (!list) return;
        this.vdocument.calc();
        const maxScroll = Math.max(0, this.props.schedule.length * ROW - list.offsetHeight);
        list.scrollY = Math.min(maxScroll, this.props.scroll * ROW);
    }
}
