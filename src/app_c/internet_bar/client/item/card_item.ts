import { INTERNET_CARDTYPE as cards } from 'app_b/constant/internet_con';
import type { Cell, InternetCardInfo } from 'app_b/scene/manage/internet_manage';
import { Widget } from 'zu_gui/widget/widget';

interface Props {
    /** Null or undefined for a card that lies face down. */
    info?: InternetCardInfo | null;
    idx?: Cell;
    /** Whether this is the teacher's card. */
    isTea?: boolean;
}

/** A card of the internet café's game. */
export class CardItem extends Widget<Props> {
    get isPerson() {
        const kind = this.props.info?.cType;
        return kind === cards.enemy || kind === cards.npc;
    }
}
