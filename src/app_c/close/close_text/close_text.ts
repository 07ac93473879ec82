import { notify } from 'zu_gui/widget/event';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

export const closeTextforelet = new Forelet();

/** Time during which taps don't close the pop-up, so that the player sees its content. */
const CLOSE_DELAY_MS = 1500;

export class CloseText extends Widget<{ textShow: boolean; textColor?: string }> {
    override create() {
        super.create();
        this.props = { ...this.props, textShow: false };
        const timer = setTimeout(() => {
            this.props.textShow = true;
            this.paint();
        }, CLOSE_DELAY_MS);
        this.atEnd(() => clearTimeout(timer));
    }

    closePage() {
        if (this.props.textShow) notify(this.parentNode, 'ev-closePage');
    }
}
