import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import { Forelet } from 'zu_gui/widget/forelet';

const DESKS = 6;
const POP_DELAY_MS = 50;

interface Props {
    /** Number of desks that are built, out of `DESKS`. */
    imgIndex: number;
    anim: string;
}

export const buildDeskStepForelet = new Forelet();

/** Shows how many more desks the first guide asks for. */
export class BuildDeskStep extends WidgetWithDefaults<Props> {
    override setProps(props: Partial<Props>) {
        super.setProps(props);
        this.init();
    }

    get count() {
        return this.props.imgIndex < DESKS ? String(DESKS - this.props.imgIndex) : '完成';
    }

    private init() {
        this.props.anim = '';
        if (!this.props.imgIndex) return;
        const pop = setTimeout(() => {
            this.props.anim = 'font';
            this.paint();
        }, POP_DELAY_MS);
        this.atEnd(() => clearTimeout(pop));
    }
}
