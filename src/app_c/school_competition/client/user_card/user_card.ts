import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import type { TeacherCard } from 'app_c/school_competition/teachers';
import { Forelet } from 'zu_gui/widget/forelet';

interface Props {
    val: TeacherCard;
    showLevel?: boolean;
    showState?: boolean;
    showSub?: boolean;
    showName?: boolean;
    /** Whether the card is selected. */
    selectedIdxs?: boolean;
}

const FRAME = 212;
const FACE = 150;
/** Added to the height of the portrait's frame if the card doesn't show the name. */
const NAME = 34;
/** Added to the height of the portrait's frame if the card doesn't show the class and the subject. */
const LINES = 68;

export const userCardForelet = new Forelet();

/** Card of a teacher of any school. */
export class UserCard extends WidgetWithDefaults<Props> {
    get subject() {
        return this.props.val.subject === 'Chinese' ? '语文' : '数学';
    }

    /** Whether the image shows the whole person. The card then only shows the upper part. */
    get isFigure() {
        return this.props.val.image.startsWith('mod_');
    }

    get height() {
        const { showName, showSub } = this.props;
        return FACE + (showName ? 0 : NAME) + (showSub ? 0 : LINES);
    }

    /** Size and position of the portrait. The name, if shown, covers the portrait's lower end. */
    get photo() {
        const size = this.props.showSub ? 240 : 272;
        const top = this.height - size + (this.props.showName ? 26 : 0);
        return { size, top, left: (FRAME - size) / 2 };
    }
}
