import { MUSICPATH, MusicManage } from 'app_b/scene/manage/music_manage';
import { isLedToLibrary } from 'app_c/decoration/guides';
import { IDdownAnim, IDupAnim } from 'zu_common/ui/utils';
import { Widget } from 'zu_gui/widget/widget';

/** A page that waits while the guide to the library is under way. */
export class ContestPage<Props = object> extends Widget<Props> {
    override setProps(props: Partial<Props>) {
        this.props = { ...this.props, ...props };
    }

    /** A place gives way like a button. */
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

    /** Closes whatever a guide says. */
    newbieClosePage() {
        this.ok?.();
    }
}
