import { Widget } from 'zu_gui/widget/widget';

interface Props {
    id: number;
    nickname: string;
    bulidCompletion: number;
    achievement: number;
    des: string;
}

/** One level of the list. */
export class DesItem extends Widget<Props> {}
