import type { GuiEvent } from 'zu_gui/engine/event_base';
import { notify } from 'zu_gui/widget/event';
import { type Data, Widget } from 'zu_gui/widget/widget';
import { reportFailure } from 'zu_utils/util/failure';
import { ListView } from './list_view';

const MODULE = 'zu_gui/ui/refresh_list';

export enum ScrollType {
    X = 0,
    Y = 1,
}

export interface RefreshListProps {
    /** Items of the list. An item may name its own widget. */
    arr: Data[];
    widget: string;
    orientation: ScrollType;
    /** Index of the first shown item. `showEnd` is exclusive, and can be greater than the number of items. */
    showStart: number;
    showEnd: number;
}

/** Shows a part of a long list. The part follows the scroll position. */
export class RefreshList extends Widget<RefreshListProps> {
    addCount = 20;
    loadCount = 50;
    /** Loads more items when fewer than this follow the shown ones. */
    loadDistance = 10;
    maxShowCount = 20;
    /** Items are removed only if the content extends beyond the view by more than this length. */
    hiddenDistance = 200;
    prePoint = { x: 0, y: 0 };
    painting = false;
    isLoding = false;
    /** Index of the item that must keep its position in the view during a repaint. `preScroll` is this position. */
    preIndex?: number;
    preScroll = 0;

    override setProps(props: Partial<RefreshListProps>) {
        const before = this.props;
        const isSame = this.tree && before.arr === props.arr; // The same list keeps showing the same items.
        const shown = isSame ? { showStart: before.showStart, showEnd: before.showEnd } : { showStart: 0, showEnd: 20 };
        super.setProps({ arr: [], widget: '', orientation: ScrollType.Y, ...shown, ...props });
    }

    get isVertical() {
        return this.props.orientation !== ScrollType.X;
    }

    /** The shown items, with their index in the list. */
    get items() {
        const { arr, showStart, showEnd } = this.props;
        return arr.slice(showStart, showEnd).map((v, at) => ({ i: showStart + at, v }));
    }

    /** Can be overridden to add more items to the list. */
    loadData(_list: Data[], _count: number): Promise<unknown> | undefined {
        return undefined;
    }

    down({ x, y }: GuiEvent) {
        this.prePoint = { x, y };
    }

    scroll(event: GuiEvent) {
        const { x, y } = event;
        const movement = this.isVertical ? y - this.prePoint.y : x - this.prePoint.x;
        this.prePoint = { x, y };
        if (this.painting) {
            this.preScroll += movement;
            return;
        }
        const { props } = this;
        const list = new ListView(this, this.isVertical);
        let isNew = props.showEnd - props.showStart > this.maxShowCount && this.deleteOverflow(list, movement);
        if (movement < 0 && list.contentLength - list.scroll <= list.length + 1) {
            if (this.addAtEnd()) isNew = true;
            else notify(this.tree, 'ev-scrolloverflow', event);
        }
        this.loadMore();
        if (movement > 0 && list.scroll === 0) {
            if (this.addAtStart(list)) isNew = true;
            else notify(this.tree, 'ev-scrolloverflow', event);
        }
        if (isNew) this.paint();
    }

    private addAtEnd() {
        const { props } = this;
        const end = Math.min(props.showEnd + this.addCount, props.arr.length);
        if (end <= props.showEnd) return false;
        props.showEnd = end;
        return true;
    }

    private addAtStart(list: ListView) {
        const { props } = this;
        if (props.showStart === 0) return false;
        this.keep(list, 0);
        props.showStart = Math.max(0, props.showStart - this.addCount);
        return true;
    }

    /** Stores the position of a shown item in the view, so that it can be restored after the repaint. */
    private keep(list: ListView, at: number) {
        const item = list.items[at];
        this.preIndex = this.props.showStart + at;
        this.preScroll = item ? list.startOf(item) - list.scroll : 0;
    }

    private loadMore() {
        const { arr, showEnd } = this.props;
        if (this.isLoding || showEnd + this.loadDistance <= arr.length) return;
        const { length } = arr;
        const load = this.loadData(arr, this.loadCount);
        if (!load) return;
        this.isLoding = true;
        load.catch((error) => reportFailure(MODULE, error)).then(() => {
            this.isLoding = false;
            if (!this.tree) return;
            notify(this.tree, 'ev-loadend');
            if (this.props.showEnd < length) return;
            this.addAtEnd();
            this.paint();
        });
    }

    /** Removes items that were scrolled out of the view, see `hiddenDistance`. Returns whether it has removed any. */
    deleteOverflow(list: ListView, movement: number): boolean {
        const { props, hiddenDistance } = this;
        const { items, scroll } = list;
        const start = -scroll;
        if (movement < 0 && start < -hiddenDistance) {
            const first = items.findIndex((item) => start + list.startOf(item) + list.lengthOf(item) >= 0);
            if (first <= 0) return false;
            this.keep(list, first);
            props.showStart += first;
            return true;
        }
        if (movement > 0 && start + list.contentLength > list.length + hiddenDistance) {
            const gone = items.filter((item) => start + list.startOf(item) > list.length).length;
            props.showEnd = Math.min(props.showEnd, props.arr.length) - gone;
            return gone > 0;
        }
        return false;
    }

    override paint(reset?: boolean) {
        this.painting = this.tree !== undefined && this.tree !== null;
        super.paint(reset);
    }

    override afterUpdate() {
        super.afterUpdate();
        if (this.preIndex !== undefined) {
            const list = new ListView(this, this.isVertical);
            const item = list.items[this.preIndex - this.props.showStart];
            if (item) list.scroll = list.startOf(item) - this.preScroll;
        }
        this.preIndex = undefined;
        this.preScroll = 0;
        this.painting = false;
    }
}
