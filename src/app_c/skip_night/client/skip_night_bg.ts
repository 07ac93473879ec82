import { PageManage } from 'app_b/widget/utils/page_manage';
import { close } from 'zu_gui/main';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

const WIDGET_NAME = 'app_c-skip_night-client-skip_night_bg';

export const skipNightBGForelet = new Forelet();

/** Covers the school while its night is being skipped. */
export class SkipNightBG extends Widget {
    override create() {
        super.create();
        PageManage.addPage(WIDGET_NAME, skipNightBGForelet, this);
        PageManage.setBlockPage(WIDGET_NAME);
    }

    closePage() {
        close(this);
    }
}
