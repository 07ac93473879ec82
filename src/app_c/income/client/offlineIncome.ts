import { AdManage } from 'app_a/ad/ad';
import { reportAd } from 'app_a/ad/report';
import { save_con } from 'app_a/cmd/data_con';
import { AdType } from 'app_a/util/constant';
import { AdvertCmdC } from 'app_b/ecs/component/school_cmd_c';
import { SalaryStoreC } from 'app_b/ecs/component/school_fun_c';
import { EffectSceneModelManage } from 'app_b/scene/manage/effect_scene_manage';
import { PageManage } from 'app_b/widget/utils/page_manage';
import { PopUp } from 'app_c/widget/tool/pop_up';
import { keepInSafeArea } from 'app_c/widget/tool/safe_area';
import { Forelet } from 'zu_gui/widget/forelet';

interface Props {
    /** Change of the school's money, below 0 for a loss. */
    income: number;
    /** Wages that were paid while the player was away. */
    salary: number;
    /** Number of students who graduated while the player was away. */
    stuNum: number;
    adLoadOK: boolean;
    /** Whether a video can still pay the wages back. */
    adShowOK: boolean;
}

const WIDGET_NAME = 'app_c-income-client-offlineIncome';
const KIND = 'reward';

export const offlineIncomeForelet = new Forelet();

/** Reports what the school earned and spent while the player was away. */
export class OfflineIncome extends PopUp<Props> {
    protected override panelId = 'content';

    override create() {
        super.create();
        this.setProps({ adLoadOK: false, adShowOK: true });
        keepInSafeArea(this);
        PageManage.addPage(WIDGET_NAME, offlineIncomeForelet, this);
        PageManage.setBlockPage(WIDGET_NAME);
    }

    override firstPaint() {
        super.firstPaint();
        if (this.props.salary > 0) this.loadVideo();
    }

    /** The comment in three parts; the middle one is highlighted. */
    get comment() {
        return this.props.income >= 0
            ? ['在你离开期间，你的结余任有', '盈余', '，\n干的不错!']
            : ['在你离开期间，你的结余有', '亏损', '，\n董事会替你买单，希望你好好干!'];
    }

    changeBtn(isLoaded: boolean) {
        if (this.isClosing) return;
        this.props.adLoadOK = isLoaded;
        this.paint();
    }

    /** Plays the video that pays the wages back. */
    double() {
        const { adLoadOK, adShowOK } = this.props;
        if (!adLoadOK || !adShowOK || this.isClosing) return;
        this.changeBtn(false);
        void AdManage.showAd(KIND);
    }

    adShowEnd(isWatched: boolean, toast?: () => void) {
        toast?.();
        if (!this.props.adShowOK) return;
        if (!isWatched) return this.loadVideo();
        this.props.adShowOK = false;
        const { income, salary } = this.props;
        // The board of directors has already paid for a loss.
        const money = Math.max(0, salary + Math.min(0, income));
        save_con.world.single(AdvertCmdC).info = { money, buff: 0 };
        reportAd(AdType.OFFLINE, true);
        this.closePage();
    }

    closePage() {
        this.shrinkAway(() => {
            this.ok?.();
            save_con.world.single(SalaryStoreC).info = 0;
            EffectSceneModelManage.goldBlast();
        });
    }

    private loadVideo() {
        if (this.isClosing) return;
        void AdManage.loadAd(
            KIND,
            (isLoaded) => this.changeBtn(isLoaded),
            (isWatched, toast) => this.adShowEnd(isWatched, toast),
        );
    }
}
