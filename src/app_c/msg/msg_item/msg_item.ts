import { notifyMsg } from 'app_a/util/notice';
import { ANIM_DURATION } from 'app_b/cfg/chat/chat.struct';
import type { ChatLine } from 'app_c/msg/msg';
import { barrageMoveAnim } from 'app_c/widget/tool/anim';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

const SPACE = '\u00a0'.repeat(8);

export const msgItemForelet = new Forelet();

/** One line of the chat. Sends "barrageAnimEnd" when it has crossed the screen. */
export class MsgItem extends Widget<{ info: ChatLine }> {
    override setProps(props: Partial<{ info: ChatLine }>) {
        this.props = { ...this.props, ...props };
    }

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
