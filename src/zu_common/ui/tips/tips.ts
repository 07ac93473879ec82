import { openTip } from 'zu_gui/main';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

export const forelet = new Forelet();

/** Shows the error message of a remote call, and closes by itself. */
export class Tips extends Widget<{ text?: string }> {
    animEnd = () => this.ok?.();
}

/** Adds the method `$message` to all widgets. It shows a short text. */
export const TipsPlugin = {
    install() {
        Object.assign(Widget.prototype, {
            $message: (text: string) => openTip('app_a-widget-tips-tips', { text }),
        });
    },
};
