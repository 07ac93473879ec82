import { register } from 'app_a/util/notice';
import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import { guide } from 'app_c/decoration/guides';
import type { ContainerElement } from 'zu_gui/engine/element';
import { notify } from 'zu_gui/widget/event';
import { Forelet } from 'zu_gui/widget/forelet';
import { getRealNode } from 'zu_gui/widget/painter';
import type { Facility } from '../unlock/facility_items';

const NAME = 'app_c-decoration-client-list-list';

const NO_ARROW = -1;

const PITCH = 196;
const MAX_HEIGHT = 1380;

interface Props {
    decoration: Facility[];
    currentIdx: number;
}

export const listForelet = new Forelet();

/** Lists all facilities of the room. */
export class DecorationList extends WidgetWithDefaults<Props> {
    arrow = NO_ARROW;

    override firstPaint() {
        super.firstPaint();
        this.scrollTo(this.props.currentIdx);
    }

    get height() {
        return Math.min(MAX_HEIGHT, this.props.decoration.length * PITCH);
    }

    /** Selects a facility. During the first guide, only the facility with the arrow can be selected. */
    switch(index: number) {
        if (guide().isNewbie && this.arrow !== index) return;
        if (this.arrow === index) this.pointAt(NO_ARROW);
        notify(this.parentNode, 'ev-switch', { index });
    }

    pointAt(index: number) {
        this.arrow = index;
        this.paint();
        if (index >= 0) this.scrollTo(index);
    }

    private scrollTo(index: number) {
        const box = getRealNode(this.tree) as ContainerElement;
        const maxScroll = this.props.decoration.length * PITCH - this.height;
        const middle = (index + 0.5) * PITCH - this.height / 2;
        box.scrollY = Math.min(maxScroll, Math.max(0, middle));
    }
}

register('secShowTips', (desk) => {
    const list = listForelet.getWidget(NAME) as DecorationList | undefined;
    list?.pointAt(list.props.decoration.findIndex(({ nodeName }) => nodeName === `cla01_desk0${desk}`));
});
