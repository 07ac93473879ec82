import { Widget } from 'zu_gui/widget/widget';
import type { AlbumCard } from '../album';

const WIDTH = 252;

/** Shows a card, and how far it is from its next level. */
export class CardItem extends Widget<{ currcard: AlbumCard }> {
    get barWidth() {
        const { currnum, maxnum } = this.props.currcard;
        return WIDTH * Math.min(1, currnum / maxnum);
    }
}
