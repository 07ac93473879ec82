import { AdaptationManage } from 'app_a/root/adaptation';
import { register } from 'app_a/util/notice';
import type { Widget } from 'zu_gui/widget/widget';

/** Gives a screen the `left`, `top`, `width` and `height` of what no notch covers, as long as it is open. */
export function keepInSafeArea(screen: Widget<object>) {
    const place = () => Object.assign(screen.props, AdaptationManage.screenInfo);
    place();
    register(
        'resize',
        () => {
            place();
            screen.paint();
        },
        screen,
    );
}
