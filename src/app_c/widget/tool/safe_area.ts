import { AdaptationManage } from 'app_a/root/adaptation';
import { register } from 'app_a/util/notice';
import type { Widget } from 'zu_gui/widget/widget';

/** Keeps the `left`, `top`, `width` and `height` of an open screen up to date with the area that no notch covers. */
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
