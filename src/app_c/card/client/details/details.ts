import { Widget } from 'zu_gui/widget/widget';
import type { AlbumCard } from '../album';

const WIDTH = 338;

/** Shows what a card does, and when. */
export class Details extends Widget<AlbumCard> {
    get barWidth() {
        return WIDTH * Math.min(1, this.props.currnum / this.props.maxnum);
    }
}
