import { Widget } from 'zu_gui/widget/widget';

interface Props {
    id: number;
    nickname: string;
    bulidCompletion: number;
    achievement: number;
    des: string;
}

/** One of the school levels that `LevelDes` lists. */
export class DesItem extends Widget<Props> {}
