import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import { MUSICPATH, MusicManage } from 'app_b/scene/manage/music_manage';
import { isLedToLibrary } from 'app_c/decoration/guides';
import { IDdownAnim, IDupAnim } from 'zu_common/ui/utils';

/** A page that the player can't close while the library guide is running. */
export class ContestPage<Props = object> extends WidgetWithDefaults<Props> {
    /** Plays the sound and the animation of a pressed button. */
    down(id: string) {
        MusicManage.playSound(MUSICPATH.BUTTON);
        IDdownAnim(this, id);
    }

    up(id: string) {
        IDupAnim(this, id);
    }

    closePage() {
        if (!isLedToLibrary()) this.newbieClosePage();
    }

    /** Closes the page even if the library guide is running. */
    newbieClosePage() {
        this.ok?.();
    }
}
