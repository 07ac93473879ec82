import { ListView } from 'zu_gui/ui/list_view';
import { type Data, Widget } from 'zu_gui/widget/widget';

const VERTICAL = 2;

export interface ProgressiveProps {
    /** Items of the list. An item may name its own widget. */
    arr: Data[];
    widget: string;
    /** 2 scrolls vertically, anything else horizontally. */
    orientation: number;
    initCount: number;
    addCount: number;
    /** Distance from the end at which more items are added: an integer in layout units, or a fraction of the view. */
    checkPixel: number;
    showStart: number;
    showEnd: number;
}

/** Values of the widget's state: the list is scrolled to its start, to its end, or to a position between them. */
const START = 0;
const MIDDLE = 1;
const END = 2;

/** A list that adds items as it is scrolled, and keeps all of them. */
export class Progressive extends Widget<ProgressiveProps, number> {
    override setProps(props: Partial<ProgressiveProps>) {
        const defaults = { arr: [], widget: '', orientation: VERTICAL, initCount: 10, addCount: 5, checkPixel: 0.5 };
        const given = { ...defaults, showStart: 0, ...props };
        const end = Math.min(given.showStart + given.initCount, given.arr.length);
        super.setProps({ showEnd: end, ...given });
    }

    get isVertical() {
        return this.props.orientation === VERTICAL;
    }

    get items() {
        const { arr, showStart, showEnd } = this.props;
        return arr.slice(showStart, showEnd).map((v, i) => ({ i, v }));
    }

    scroll() {
        const { props } = this;
        const { scroll, length, contentLength } = new ListView(this, this.isVertical);
        this.onScrolled(scroll, length, contentLength);
        const isAtEnd = scroll + length >= contentLength;
        this.state = scroll === 0 ? START : isAtEnd ? END : MIDDLE;
        const { checkPixel } = props;
        const near = Number.isInteger(checkPixel) ? checkPixel : Math.trunc(checkPixel * length);
        if (scroll + length + near < contentLength || props.showEnd >= props.arr.length) return;
        props.showEnd = Math.min(props.showEnd + props.addCount, props.arr.length);
        this.paint();
    }

    protected onScrolled(..._place: number[]) {}
}
