import { isLedToLibrary } from 'app_c/decoration/guides';
import { Widget } from 'zu_gui/widget/widget';

/** A page that waits while the guide to the library is under way. */
export class ContestPage<Props = object> extends Widget<Props> {
    override setProps(props: Partial<Props>) {
        this.props = { ...this.props, ...props };
    }

    closePage() {
        if (!isLedToLibrary()) this.newbieClosePage();
    }

    /** Closes whatever a guide says. */
    newbieClosePage() {
        this.ok?.();
    }
}
