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
    /** The entries by their tabs. */
    panelMap: Map<string, Shown[]>;
    tab: number;
}

/** What stays in the window when the panel comes in again at the other side. */
const EDGE = 10;
/** Less than this can't be seen, let alone taken hold of. */
const LEAST = 20;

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

/** The panel's window. */
export class PanelBase extends Widget<Props> {
    displayFlag = 'block';
    hiddenFlag = false;
    layoutFlag: Place = { top: '0%' };
    /** How far it has been dragged. */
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

    /** What an entry of a tab holds, by its place there. */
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

    /** Folds the panel, or unfolds it. */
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
            if (this[axis] < LEAST - own || this[axis] > screen - LEAST) this[axis] = 0;
        }
        this.paint();
    }

    /** Whoever leaves on one side comes in on the other. */
    private drag(axis: Axis, way: number) {
        const [own, screen] = this.sizes(axis);
        this[axis] += way;
        if (this[axis] < -own) this[axis] = screen - EDGE;
        else if (this[axis] > screen) this[axis] = EDGE - own;
    }

    private sizes(axis: Axis): [own: number, screen: number] {
        const element = getRealNode(this.tree)!;
        const { width, height } = this.vdocument;
        return axis === 'styleX' ? [element.offsetWidth, width] : [element.offsetHeight, height];
    }
}
