import { Forelet } from 'zu_gui/widget/forelet';
import { Widget } from 'zu_gui/widget/widget';

interface Person {
    name: string;
    image: string;
    starLevel: number;
    pay?: number;
    subject?: string;
    classIdx?: string;
    isMaster?: boolean;
}

interface Props {
    /** Nobody: an empty place. */
    info?: Person;
    showPay?: boolean;
    showSub?: boolean;
    select?: boolean;
    /** Dims the card. */
    isMash?: boolean | string;
}

export const NpcCardForelet = new Forelet();

/** Somebody of the staff, on a card. */
export class NpcCard extends Widget<Props> {
    override setProps(props: Props) {
        this.props = { ...this.props, ...props };
    }
}
