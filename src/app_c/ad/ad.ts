import { save_con } from 'app_a/cmd/data_con';
import { formatTime } from 'app_a/util/tool';
import { DoubleProfitBuffC } from 'app_b/ecs/component/school_store_c';
import { CountDownManage } from 'app_b/scene/manage/countdown_manage';
import { IDdownAnim, IDupAnim } from 'zu_common/ui/utils';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

export const AdBtnForelet = new Forelet();

/** Shows the offer to double the income for a video, or how long the income stays doubled. */
export class AdBtn extends Widget<{ timer: string }> {
    override create() {
        super.create();
        const { state, lastTime } = save_con.world.single(DoubleProfitBuffC);
        if (state) CountDownManage.adBuff = true;
        this.props = { timer: state ? formatTime(lastTime) : '' };
    }

    setTime(timer: string) {
        if (this.props.timer === timer) return;
        this.props.timer = timer;
        this.paint();
    }

    down = (id: string) => IDdownAnim(this, id);
    up = (id: string) => IDupAnim(this, id);
}
