import { popNew } from 'app_a/util/open';
import { Widget } from 'zu_gui/widget/widget';
import type { AlbumCard } from '../album';

/** Lists the cards of the album. */
export class CardBox extends Widget<{ cards: AlbumCard[] }> {
    clickcard(index: number) {
        popNew('app_c-card-client-details-details', { ...this.props.cards[index] });
    }
}
