import { notifyMsg } from 'app_a/util/notice';
import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import { ANIM_DURATION } from 'app_b/cfg/chat/chat.struct';
import type { ChatLine } from 'app_c/msg/msg';
import { barrageMoveAnim } from 'app_c/widget/tool/anim';
import { Forelet } from 'zu_gui/widget/forelet';

const SPACE = '\u00a0'.repeat(8);

export const msgItemForelet = new Forelet();

/** One line of the chat. Sends "barrageAnimEnd" when it has crossed the screen. */
export class MsgItem extends WidgetWithDefaults<{ info: ChatLine }> {
    get text() {
        return SPACE + this.props.info.msg + SPACE;
    }

    override attach() {
        super.attach();
        if (!this.tree) return;
        this.vdocument.calc();
        const { idx } = this.props.info;
        barrageMoveAnim(this, 'msg', 'right-to-left', () => notifyMsg('barrageAnimEnd', idx), 1000 * ANIM_DURATION);
    }
}
