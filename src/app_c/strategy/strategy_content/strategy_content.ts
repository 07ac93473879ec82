import { PageManage } from 'app_b/widget/utils/page_manage';
import type { GuiEvent } from 'zu_gui/engine/event_base';
import { close } from 'zu_gui/main';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';
import { ZUSYS } from 'zu_sys/index';

interface Props {
    pointNum: number;
    /** Horizontal position of the strip with both pages, in percent of its width. */
    contentX: number;
    percentage: boolean;
    moveStart: boolean;
    old: number;
    layoutSize: { width: number };
    pixelRatio: number;
}

const WIDGET_NAME = 'app_c-strategy-strategy_content-strategy_content';
/** Distance that a page must be dragged to turn, in percent like `contentX`. */
const TURNS_AT = 17;
const placeOf = (page: number) => (1 - page) * 50;

export const strategyContentForelet = new Forelet();

/** Two pages of advice, to leaf through. */
export class StrategyContentForelet extends Widget<Props> {
    override create() {
        super.create();
        const fit = ZUSYS.Env.get<{ layoutSize: { width: number } }>('adaptiveResult');
        this.props = {
            pointNum: 1,
            contentX: 0,
            percentage: false,
            moveStart: false,
            old: 0,
            layoutSize: fit?.layoutSize ?? { width: this.vdocument.width },
            pixelRatio: this.vdocument.pixelRatio,
        };
        PageManage.addPage(WIDGET_NAME, strategyContentForelet, this);
        PageManage.setBlockPage(WIDGET_NAME);
    }

    openMove({ x }: GuiEvent) {
        Object.assign(this.props, { old: x, moveStart: true, percentage: true });
    }

    move({ x }: GuiEvent) {
        const { props } = this;
        if (!props.moveStart) return;
        props.contentX += (((x - props.old) / props.layoutSize.width) * 100) / props.pixelRatio;
        props.old = x;
        this.paint();
    }

    remove() {
        const { pointNum, contentX, moveStart } = this.props;
        if (!moveStart) return;
        const pulled = contentX - placeOf(pointNum);
        const turns = pointNum === 1 ? pulled < -TURNS_AT : pulled > TURNS_AT;
        Object.assign(this.props, { old: 0, moveStart: false });
        this.arrowEvent(turns ? 3 - pointNum : pointNum);
    }

    arrowEvent(page: number) {
        Object.assign(this.props, { pointNum: page, contentX: placeOf(page) });
        this.paint();
    }

    closePage() {
        close(this);
    }
}
