import { MUSICPATH, MusicManage } from 'app_b/scene/manage/music_manage';
import { findScreen } from 'app_b/widget/utils/open_screen';
import { IDdownAnim, IDupAnim } from 'zu_common/ui/utils';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

export const WIDGET_NAME = 'app_c-newbie-client-mask_guide-mask_guide';

interface Props {
    isGuide?: boolean;
    /** A value of `Hint`. `flyers` shows the flyer button. */
    showTips?: number;
    flyAd?: boolean;
}

export const maskGuideForelet = new Forelet();

/** Covers the screen, so that the player can only tap the flyers. */
export class MaskGuide extends Widget<Props> {
    watchFlyersAD() {
        this.ok?.();
        findScreen<{ watchFlyersAD(): void }>('app_c-main-client-main')?.watchFlyersAD();
    }

    down(id: string) {
        MusicManage.playSound(MUSICPATH.BUTTON);
        IDdownAnim(this, id);
    }

    up(id: string) {
        IDupAnim(this, id);
    }
}
