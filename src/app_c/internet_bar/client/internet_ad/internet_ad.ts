import { AdManage } from 'app_a/ad/ad';
import { reportAd } from 'app_a/ad/report';
import { AdType } from 'app_a/util/constant';
import { popNew } from 'app_a/util/open';
import { PageManage } from 'app_b/widget/utils/page_manage';
import type { InternetBarPage } from 'app_c/internet_bar/client/internet_bar';
import { Widget } from 'zu_gui/widget/widget';

const TABLE = 'app_c-internet_bar-client-internet_bar';
const OVER = 'app_c-internet_bar-client-internet_over-internet_over';
const KIND = 'reward';

interface Props {
    /** Otherwise the teacher has no moves left. */
    isBeaten: boolean;
    adLoadOK: boolean;
}

/** Lets the teacher go on for a video. */
export class InternetAd extends Widget<Props> {
    override create() {
        super.create();
        this.props = { isBeaten: this.props?.isBeaten ?? true, adLoadOK: false };
    }

    override firstPaint() {
        super.firstPaint();
        this.loadVideo();
    }

    get line() {
        return this.props.isBeaten ? '老师被击败了，观看视频可恢复血量' : '老师走不动了，观看视频可再走10步';
    }

    get offer() {
        return this.props.isBeaten ? '恢复血量' : '恢复体力';
    }

    watch() {
        if (!this.props.adLoadOK) return;
        this.changeBtn(false);
        void AdManage.showAd(KIND);
    }

    giveUp() {
        this.ok?.();
        popNew(OVER);
    }

    private loadVideo() {
        void AdManage.loadAd(
            KIND,
            (isLoaded) => this.changeBtn(isLoaded),
            (isWatched, toast) => this.adShowEnd(isWatched, toast),
        );
    }

    private changeBtn(isLoaded: boolean) {
        this.props.adLoadOK = isLoaded;
        this.paint();
    }

    private adShowEnd(isWatched: boolean, toast?: () => void) {
        toast?.();
        reportAd(AdType.INTERBAR_REVIVE, isWatched);
        if (!isWatched) return this.loadVideo();
        (PageManage.getPage(TABLE) as InternetBarPage | null)?.addBlood();
        this.ok?.();
    }
}
