import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

const DESKS = 6;
const POP_DELAY_MS = 50;

interface Props {
    /** Number of desks that are built, out of `DESKS`. */
    imgIndex: number;
    anim: string;
}

export const buildDeskStepForelet = new Forelet();

/** Shows how many more desks the first guide asks for. */
export class BuildDeskStep extends Widget<Props> {
    override setProps(props: Partial<Props>) {
        this.props = { ...this.props, ...props };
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
