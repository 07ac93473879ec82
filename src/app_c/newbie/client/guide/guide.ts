import { register } from 'app_a/util/notice';
import { lookAtCharacter, placeOnScreen } from 'app_b/utils/school_scene_show_tool';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';
import { getGlobal } from 'zu_utils/util/frame_mgr';

export const WIDGET_GUIDE = 'app_c-newbie-client-guide-guide';

interface Props {
    clickBubble: boolean;
    /** Distance of the finger from the bottom of the screen, in percent. */
    bottom: number;
    /** Distance of the finger from the right edge of the screen, in percent. */
    right: number;
}

interface Place extends Partial<Props> {
    /** Name of the character to tap. */
    who?: string;
}

const [FIRST, SECOND] = ['school01$p_mod_student011', 'school01$p_mod_student022'];

/** Characters to tap. Until a character is in the scene, the finger points at `bottom` and `right`. */
const PLACES: Record<string, Place> = {
    water: { who: FIRST, clickBubble: true, bottom: 62, right: 46 },
    desk: { who: SECOND, clickBubble: true, bottom: 53, right: 37 },
    canteen: { who: SECOND, clickBubble: true, bottom: 53, right: 37 },
    table: { who: SECOND, clickBubble: true, bottom: 58, right: 48 },
    parent: { who: 'school01$p_mod_teacher0210000000', clickBubble: true, bottom: 50, right: 50 },
    clear: { clickBubble: false },
};

/** Minimum distance of the character from the edges of the screen, in percent. If it is smaller, the camera moves. */
const EDGE = 12;
/** Smaller moves of the finger, in percent, aren't painted. */
const MIN_MOVE = 0.4;
/** Frames between two attempts to move the camera to the character. */
const LOOK_INTERVAL = 60;

export const guideForelet = new Forelet();

/** A finger over the school that follows a character. Taps go through it. */
export class GuideMask extends Widget<Props> {
    /** Name of the character that receives all taps on the school. */
    awaited?: string;
    private sinceLook = 0;

    override create() {
        super.create();
        this.props = { clickBubble: false, bottom: 0, right: 0 };
        this.atEnd(() => getGlobal().clearPermanent(this.follow));
    }

    point({ who, ...place }: Place) {
        Object.assign(this.props, place);
        this.awaited = who;
        this.sinceLook = 0;
        getGlobal().clearPermanent(this.follow);
        if (who) getGlobal().setPermanent(this.follow);
        this.paint();
    }

    close() {
        this.ok?.();
    }

    private follow = () => {
        const at = this.awaited && placeOnScreen(this.awaited);
        if (!at) return;
        const isSeen = [at.right, at.bottom].every((share) => share > EDGE && share < 100 - EDGE);
        if (!isSeen && ++this.sinceLook % LOOK_INTERVAL === 0) lookAtCharacter(this.awaited!);
        const { right, bottom } = this.props;
        if (Math.abs(at.right - right) + Math.abs(at.bottom - bottom) < MIN_MOVE) return;
        Object.assign(this.props, at);
        this.paint();
    };
}

register('clickBubble', (target) => {
    const place = PLACES[target];
    if (place) (guideForelet.getWidget(WIDGET_GUIDE) as GuideMask | undefined)?.point(place);
});
