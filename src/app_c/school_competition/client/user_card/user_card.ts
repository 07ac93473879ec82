import type { TeacherCard } from 'app_c/school_competition/teachers';
import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

interface Props {
    val: TeacherCard;
    showLevel?: boolean;
    showState?: boolean;
    showSub?: boolean;
    showName?: boolean;
    /** Chosen among the others. */
    selectedIdxs?: boolean;
}

const FRAME = 212;
const FACE = 150;
/** What the portrait gets of the card where a line is left out. */
const NAME = 34;
const LINES = 68;

export const userCardForelet = new Forelet();

/** A teacher of any school, on a card. */
export class UserCard extends Widget<Props> {
    override setProps(props: Partial<Props>) {
        this.props = { ...this.props, ...props };
    }

    get subject() {
        return this.props.val.subject === 'Chinese' ? '语文' : '数学';
    }

    /** Some pictures show people from head to foot; the card shows their upper half. */
    get isFigure() {
        return this.props.val.image.startsWith('mod_');
    }

    get height() {
        const { showName, showSub } = this.props;
        return FACE + (showName ? 0 : NAME) + (showSub ? 0 : LINES);
    }

    /** The name covers the lower end of the portrait. */
    get photo() {
        const size = this.props.showSub ? 240 : 272;
        const top = this.height - size + (this.props.showName ? 26 : 0);
        return { size, top, left: (FRAME - size) / 2 };
    }
}
