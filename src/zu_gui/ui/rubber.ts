import { EnabledTypes } from 'zu_gui/engine/enum';
import type { GuiEvent } from 'zu_gui/engine/event_base';
import { getRealNode } from 'zu_gui/widget/real_node';
import { findNodeByTag } from 'zu_gui/widget/search';
import { type Data, Widget } from 'zu_gui/widget/widget';
import { now } from 'zu_utils/lang/time';
import { getGlobal } from 'zu_utils/util/frame_mgr';

export interface RubberProps {
    contentWidget: string;
    topWidget: string;
    bottomWidget: string;
    /** Props of the list: its items, and the widget that shows them. */
    contentProps: Data;
    topProps: Data;
    bottomProps: Data;
    /** Distance by which the list is pulled, in layout units; negative upwards. */
    offset: number;
}

enum RubberState {
    None = 0,
    Active = 1,
}

enum PullState {
    Lose = 0,
    /** The list follows the finger, or is held by `requestOffset`. */
    Control = 1,
    /** The list springs back. */
    Free = 2,
}

const HALF_TURN = 3.14;

/** Sample rows, shown until the list receives its own. */
const samples = { arr: new Array(20).fill('zzzzz'), widget: 'zu_gui-ui-list_item' };

/** Lets a list be pulled beyond its ends, and makes it spring back. */
export class Rubber extends Widget<RubberProps> {
    /** Milliseconds in which the list springs back from its largest offset: a quarter of a sine curve. */
    backSpeed = 500;
    backDirection = 1;
    rubberState = RubberState.None;
    curState = PullState.Lose;
    refY = 0;
    maxHeight = 0;
    layoutHeight = 0;
    freeTime = 0;
    backStartTime = 0;
    freeOffset = 0;

    override setProps(props: Partial<RubberProps>) {
        const before = this.props;
        const usual = { contentWidget: 'zu_gui-ui-refresh_list', contentProps: samples };
        const ends = { topWidget: 'zu_gui-ui-spring', bottomWidget: 'zu_gui-ui-spring', topProps: {}, bottomProps: {} };
        super.setProps({ ...usual, ...ends, ...props, offset: before.offset || 0 });
        if (this.tree && this.props.contentProps !== before.contentProps) this.fill();
    }

    override create() {
        super.create();
        this.layoutHeight = this.vdocument.height;
        this.maxHeight = this.layoutHeight / 2;
        this.atEnd(this.stop);
    }

    override firstPaint() {
        super.firstPaint();
        this.fill();
    }

    private get content() {
        return findNodeByTag(this.tree, this.props.contentWidget)?.link;
    }

    /**
     * Passes the props to the list. If the template did this, each frame of a pull would compute a hash of all items.
     */
    private fill() {
        const { content } = this;
        content?.setProps(this.props.contentProps);
        content?.paint();
        if (!content) console.log('findNodeByTag fail');
    }

    scrollOverflow(event: GuiEvent) {
        if (this.rubberState === RubberState.None) this.active(event.y);
    }

    /** Starts a pull at this position. The content can't be pressed until the list has sprung back. */
    active(y: number) {
        this.refY = y;
        this.rubberState = RubberState.Active;
        this.setHits(EnabledTypes.none);
        this.paint();
    }

    private setHits(hits: EnabledTypes) {
        const element = getRealNode(this.content?.tree);
        if (element) element.style.pointerEvents = hits;
    }

    move(event: GuiEvent) {
        if (this.rubberState !== RubberState.Active) return;
        event.stopPropagation = true; // Otherwise the list would scroll while it is pulled.
        this.control(event.y);
    }

    control(y: number) {
        const share = Math.sin(((y - this.refY) / (2 * this.layoutHeight)) * HALF_TURN);
        this.pull(share * this.maxHeight);
    }

    private pull(offset: number) {
        this.stop();
        this.curState = PullState.Control;
        this.show(offset);
    }

    private show(offset: number) {
        this.props.offset = offset;
        this.paint();
    }

    up() {
        this.free();
    }

    loadEnd() {
        if (this.rubberState === RubberState.Active) this.free1();
    }

    /** Called on "ev-requstoffset" of the top widget: pulls the list to this offset. "ev-requstend" releases it. */
    requestOffset(offset: number) {
        this.pull(offset);
    }

    requstEnd() {
        this.free1();
    }

    free() {
        this.freeOffset = Math.abs(this.props.offset);
        this.free1();
    }

    free1() {
        const { offset } = this.props;
        this.stop();
        getGlobal().setPermanent(this.back);
        this.curState = PullState.Free;
        this.backDirection = offset > 0 ? 1 : -1;
        const share = Math.min(1, Math.abs(offset) / this.maxHeight);
        this.backStartTime = Math.asin(1 - share) * ((2 * this.backSpeed) / HALF_TURN);
        this.freeTime = now();
    }

    private stop = () => {
        getGlobal().clearPermanent(this.back);
    };

    end() {
        this.setHits(EnabledTypes.auto);
        this.rubberState = RubberState.None;
        this.paint();
        this.curState = PullState.Lose;
    }

    back = () => {
        if (!this.props.offset) {
            this.stop();
            this.end();
            return;
        }
        const time = now() - this.freeTime + this.backStartTime;
        const isOver = time >= (this.backSpeed * Math.PI) / HALF_TURN;
        const size = this.maxHeight * (1 - Math.sin((time / (2 * this.backSpeed)) * HALF_TURN));
        this.show(isOver || size < 1 ? 0 : size * this.backDirection);
    };
}
