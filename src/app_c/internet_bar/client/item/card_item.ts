import { INTERNET_CARDTYPE as cards } from 'app_b/constant/internet_con';
import type { Cell, InternetCardInfo } from 'app_b/scene/manage/internet_manage';
import { Widget } from 'zu_gui/widget/widget';

interface Props {
    /** Nothing lies face down. */
    info?: InternetCardInfo | null;
    idx?: Cell;
    /** The teacher stands here. */
    isTea?: boolean;
    /** Out of the teacher's reach. */
    isFar?: boolean;
}

const KINDS: Record<number, string> = {
    [cards.enemy]: 'enemy',
    [cards.npc]: 'npc',
    [cards.food]: 'food',
    [cards.special]: 'special',
    [cards.debuff]: 'debuff',
    [cards.equip]: 'equip',
};

/** A card of the internet café's game. */
export class CardItem extends Widget<Props> {
    /** The colour of the card follows from it. */
    get kind() {
        return this.props.isTea ? 'teacher' : KINDS[this.props.info?.cType ?? 0];
    }

    get isPerson() {
        const kind = this.props.info?.cType;
        return kind === cards.enemy || kind === cards.npc;
    }
}
