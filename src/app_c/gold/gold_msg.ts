import { playOn } from 'app_a/util/play';
import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import { GoldTipsManage } from 'app_c/gold/gold_tips_manage';
import { Forelet } from 'zu_gui/widget/forelet';

interface Props {
    profit: number;
    des: string;
    /** Vertical offset in layout units at which the falling note stops. */
    hei: number;
}

export const goldMsgForelet = new Forelet();

/** A note with one kind of hourly income or expense. */
export class GoldMsg extends WidgetWithDefaults<Props> {
    override create() {
        super.create();
        this.atEnd(GoldTipsManage.removeInfo);
    }

    override firstPaint() {
        super.firstPaint();
        const transform = [0, 'translateY(-36px)', 1, `translateY(${this.props.hei}px)`];
        playOn(this, undefined, {
            name: 'fallAnimaaaaaa',
            duration: 832,
            steps: { transform, opacity: [0, '0', 1, '1'] },
        });
    }

    animEnd() {
        this.ok?.();
    }
}
