import type { GuiEvent } from 'zu_gui/engine/event_base';
import { getRealNode } from 'zu_gui/widget/painter';
import { Widget } from 'zu_gui/widget/widget';
import type { Entry, EntryProps } from '../main';
import { read } from './lines';

type Shown = [widget: string, tab: string, props: EntryProps];
type Axis = 'styleX' | 'styleY';

interface Props {
    list: Entry[];
    widgetNames: Record<string, string>;
    /** Entries by tab. */
    panelMap: Map<string, Shown[]>;
    tab: number;
}

/** Number of pixels that are visible when the panel reappears on the other side. */
const REENTRY_VISIBLE = 10;
/** Minimum number of visible pixels after a drag, so that the panel can be grabbed again. */
const MIN_VISIBLE = 20;

interface Place {
    left?: string;
    top: string;
    width?: string;
    height?: string;
}

/** Parts of the screen that the panel can fill. */
const places = {
    layoutLeft: { left: '0px', top: '0px', width: '50%', height: '100%' },
    layoutTop: { left: '0px', top: '0px', width: '100%', height: '50%' },
    layoutRight: { left: '50%', top: '0px', width: '50%', height: '100%' },
    layoutBottom: { left: '0px', top: '50%', width: '100%', height: '50%' },
};
const FOLDED = '10%';

/** Window of the developer panel. */
export class PanelBase extends Widget<Props> {
    displayFlag = 'block';
    hiddenFlag = false;
    layoutFlag: Place = { top: '0%' };
    /** Offset of the panel from its position in `layoutFlag`, in pixels. */
    styleX = 0;
    styleY = 0;
    onClose?: () => void;
    readonly tabs = ['GUI', '3D', '控制台', 'WEGL录制'];
    private startP?: { x: number; y: number };

    override setProps(props: Props) {
        super.setProps({ ...this.props, ...props });
        this.formatProp();
    }

    override updateProps(props: Partial<Props>) {
        Object.assign(this.props, props);
        this.formatProp();
    }

    private formatProp() {
        const { list, widgetNames } = this.props;
        const panelMap: Props['panelMap'] = new Map();
        for (const [tab, kind, props] of list) {
            const shown = panelMap.get(tab) ?? [];
            panelMap.set(tab, shown);
            shown.push([widgetNames[kind], tab, props]);
        }
        this.props.panelMap = panelMap;
    }

    get rate() {
        return read(this.entry('Performance', 0)?.data);
    }

    /** Returns the properties of an entry by its index in the tab. */
    entry(tab: string, index: number) {
        return this.props.panelMap.get(tab)?.[index]?.[2];
    }

    tabCall(tab: number) {
        this.props.tab = tab;
        this.paint();
    }

    closeCall() {
        this.displayFlag = 'none';
        this.paint();
        this.onClose?.();
    }

    visible() {
        this.displayFlag = 'block';
    }

    /** Toggles whether `place` folds the panel. */
    hiddenCall() {
        this.hiddenFlag = !this.hiddenFlag;
        this.paint();
    }

    layoutLeft = () => this.place('layoutLeft');
    layoutTop = () => this.place('layoutTop');
    layoutRight = () => this.place('layoutRight');
    layoutBottom = () => this.place('layoutBottom');

    private place(where: keyof typeof places) {
        const folded = { height: FOLDED, ...(where === 'layoutBottom' && { top: '0px' }) };
        this.layoutFlag = { ...places[where], ...(this.hiddenFlag && folded) };
        this.styleX = 0;
        this.styleY = 0;
        this.paint();
    }

    // ---- dragging

    click({ x, y }: GuiEvent) {
        this.startP = { x, y };
    }

    move({ x, y }: GuiEvent) {
        if (!this.startP) return;
        this.drag('styleX', x - this.startP.x);
        this.drag('styleY', y - this.startP.y);
        this.startP = { x, y };
        this.paint();
    }

    up() {
        if (!this.startP) return;
        this.startP = undefined;
        for (const axis of ['styleX', 'styleY'] as const) {
            const [own, screen] = this.sizes(axis);
            if (this[axis] < MIN_VISIBLE - own || this[axis] > screen - MIN_VISIBLE) this[axis] = 0;
        }
        this.paint();
    }

    /** Moves the panel. If it leaves the screen on one side, it reappears on the other. */
    private drag(axis: Axis, distance: number) {
        const [own, screen] = this.sizes(axis);
        this[axis] += distance;
        if (this[axis] < -own) this[axis] = screen - REENTRY_VISIBLE;
        else if (this[axis] > screen) this[axis] = REENTRY_VISIBLE - own;
    }

    private sizes(axis: Axis): [own: number, screen: number] {
        const element = getRealNode(this.tree)!;
        const { width, height } = this.vdocument;
        return axis === 'styleX' ? [element.offsetWidth, width] : [element.offsetHeight, height];
    }
}
