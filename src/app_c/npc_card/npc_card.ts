import { WidgetWithDefaults } from 'app_a/widget/with_defaults';
import { Forelet } from 'zu_gui/widget/forelet';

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
    /** Missing for an empty place. */
    info?: Person;
    showPay?: boolean;
    showSub?: boolean;
    select?: boolean;
    /** Whether the card is dimmed. */
    isMash?: boolean | string;
}

export const NpcCardForelet = new Forelet();

/** Card of an employee. */
export class NpcCard extends WidgetWithDefaults<Props> {}
