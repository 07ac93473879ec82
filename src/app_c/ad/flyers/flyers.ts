import { save_con } from 'app_a/cmd/data_con';
import { register } from 'app_a/util/notice';
import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import { AUTO_LIMIT } from 'app_b/cfg/basics/basics.struct';
import { FlyersC, NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { waitWidgetName } from 'app_b/scene/system/school_ui_sys';
import { followSchool } from 'app_c/widget/tool/follow_school';
import { IDdownAnim, IDupAnim } from 'zu_common/ui/utils';
import { Forelet } from 'zu_gui/widget/forelet';

interface Props {
    flyersNum: number;
    /** Whether the guide hasn't handed out the first flyers yet. */
    isNumFalse: boolean;
    /** Whether the player has been shown what flyers are for. */
    flyAd: boolean;
    timer: string;
    showTips: boolean;
}

export const FlyersBtnForelet = new Forelet();

/** Shows the number of flyers, and when the next one is ready. */
export class FlyersBtn extends WidgetWithDefaults<Props> {
    override create() {
        super.create();
        followSchool(this, waitWidgetName.flyers, FlyersBtnForelet);
        this.setProps({});
    }

    override setProps(props: Partial<Props>) {
        super.setProps(props);
        this.read();
    }

    setNum() {
        this.read();
        this.paint();
    }

    setTime(timer: string) {
        if (this.props.timer === timer) return;
        this.props.timer = timer;
        this.paint();
    }

    down = (id: string) => IDdownAnim(this, id);
    up = (id: string) => IDupAnim(this, id);

    private read() {
        const { clickFlyAd, flyAd } = save_con.world.single(NewBieStepStorC);
        const { totalNum } = save_con.world.single(FlyersC);
        Object.assign(this.props, { isNumFalse: clickFlyAd, flyAd, flyersNum: totalNum });
        if (totalNum >= AUTO_LIMIT) this.props.timer = '';
    }
}

register('flyAdNum', () => {
    for (const button of FlyersBtnForelet.widgets as FlyersBtn[]) {
        button.props.isNumFalse = false;
        button.paint();
    }
});
