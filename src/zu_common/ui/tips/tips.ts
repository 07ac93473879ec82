import { openTip } from 'zu_gui/main';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

export const forelet = new Forelet();

/** Says what a remote call came back with, and goes by itself. */
export class Tips extends Widget<{ text?: string }> {
    animEnd = () => this.ok?.();
}

/** Gives every widget a way to say something. */
export const TipsPlugin = {
    install() {
        Object.assign(Widget.prototype, {
            $message: (text: string) => openTip('app_a-widget-tips-tips', { text }),
        });
    },
};
