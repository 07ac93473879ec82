import { register } from 'app_a/util/notice';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

export const WIDGET_GUIDE = 'app_c-newbie-client-guide-guide';

interface Props {
    clickBubble: boolean;
    /** Percent of the screen between its edges and the finger. */
    bottom: number;
    right: number;
}

/** Where the camera has brought whom the player shall tap. */
const PLACES: Record<string, Partial<Props>> = {
    water: { clickBubble: true, bottom: 62, right: 46 },
    desk: { clickBubble: true, bottom: 54, right: 34 },
    canteen: { clickBubble: true, bottom: 54, right: 34 },
    table: { clickBubble: true, bottom: 58, right: 48 },
    parent: { clickBubble: true, bottom: 50, right: 50 },
    clear: { clickBubble: false },
};

export const guideForelet = new Forelet();

/** A finger over the school, through which every tap goes. */
export class GuideMask extends Widget<Props> {
    override create() {
        super.create();
        this.props = { clickBubble: false, bottom: 0, right: 0 };
    }

    point(place: Partial<Props>) {
        Object.assign(this.props, place);
        this.paint();
    }

    close() {
        this.ok?.();
    }
}

register('clickBubble', (target) => {
    const place = PLACES[target as string];
    if (place) (guideForelet.getWidget(WIDGET_GUIDE) as GuideMask | undefined)?.point(place);
});
