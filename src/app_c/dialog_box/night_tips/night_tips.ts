import { AdManage } from 'app_a/ad/ad';
import { reportAd } from 'app_a/ad/report';
import { save_con } from 'app_a/cmd/data_con';
import { AdType } from 'app_a/util/constant';
import { HandleTaskCmd } from 'app_b/ecs/component/school_cmd_c';
import { SkippingNightCmdC } from 'app_b/ecs/component/school_fun_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { RightBtnManage } from 'app_b/scene/manage/right_popbtn_manage';
import { isAfterSchool } from 'app_b/scene/system/school_night_sys';
import { PauseSingle } from 'zu_common/scene/single/global';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

const KIND = 'reward';
const NIGHT_SPEED = 60;

interface Props {
    text: string;
    /** Label of the button. If it is set, the video brings a new task instead of skipping the night. */
    btnText?: string;
}

const isNight = () => isAfterSchool(save_con.world.single(TimelineC).schoolTimeInfo.sec);

function skip() {
    save_con.world.single(SkippingNightCmdC).skip(true);
    save_con.world.single(PauseSingle).speedRate = NIGHT_SPEED;
    RightBtnManage.closeBtn('skipNight');
}

export const nightTipsForelet = new Forelet();

/** Offers to skip the night, or with `btnText` a new task, for watching a video. */
export class NightTips extends Widget<Props> {
    adLoadOK = false;
    private isOpen = true;

    override create() {
        super.create();
        this.atEnd(() => {
            this.isOpen = false;
        });
    }

    override firstPaint() {
        super.firstPaint();
        void AdManage.loadAd(
            KIND,
            (isLoaded) => this.changeBtn(isLoaded),
            (isWatched, toast) => this.adShowEnd(isWatched, toast),
        );
    }

    changeBtn(isLoaded: boolean) {
        this.adLoadOK = isLoaded;
        if (this.isOpen) this.paint();
    }

    skipNight() {
        if (!this.adLoadOK) return;
        // The night may have ended while the offer was open.
        if (this.props.btnText || isNight()) void AdManage.showAd(KIND);
        else this.closePage();
    }

    adShowEnd(isWatched: boolean, toast?: () => void) {
        toast?.();
        if (isWatched && this.props.btnText) save_con.world.single(HandleTaskCmd).deal();
        else if (isWatched && isNight()) skip();
        reportAd(AdType.SKIP_NIGHT, isWatched);
        if (this.isOpen) this.closePage();
    }

    closePage() {
        this.ok?.();
    }
}
