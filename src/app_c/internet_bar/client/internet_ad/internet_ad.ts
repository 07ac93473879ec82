import { AdManage } from 'app_a/ad/ad';
import { popNew } from 'app_a/util/open';
import { PageManage } from 'app_b/widget/utils/page_manage';
import { Widget } from 'zu_gui/widget/widget';

const TABLE = 'app_c-internet_bar-client-internet_bar';
const OVER = 'app_c-internet_bar-client-internet_over-internet_over';

/** Offers to continue the game after a video ad. `InternetBarPage` receives the result of the ad. */
export class InternetAd extends Widget {
    get isReady(): boolean {
        return !!PageManage.getPage(TABLE)?.props.adLoadOK;
    }

    watch() {
        if (this.isReady) void AdManage.showAd('reward');
    }

    giveUp() {
        this.ok?.();
        popNew(OVER);
    }
}
