/*
 * Polls the stored pointer position at a fixed interval and turns changes into `over`, `out`,
 * `leave`, `hover` and `hovercancel` on elements. Moves only write the position, so many of them
 * between two ticks cost a single hit test. `lastElement` is what lay under the pointer at the
 * last check, while `hoveringEle` is the element that `over` returned as the one to hover, which
 * may be another. A press or a new candidate cancels the hover.
 */
import { now } from 'zu_utils/lang/time';
import { ElementState } from './datastruct';
import type { Document } from './document';
import type { Element } from './element';
import type { GuiEvent, RawEvent } from './event_base';

/**
 * Notifies elements when the pointer enters them, leaves them or rests over them. Does so only after
 * `startMoveCheckLoop` was called.
 */
export abstract class HoverEvents {
    static readonly HoverWaitTime = 600;
    static readonly CheckPointerInterval = 30;

    currX = 0;
    currY = 0;
    lastX = 0;
    lastY = 0;
    lastElement?: Element;
    hoveringEle?: Element;
    hoverStartTime = 0;
    pointerPositionCheckLoop?: ReturnType<typeof setInterval>;
    /**
     * Whether `hover` was sent to `hoveringEle`; only then is a `hovercancel` due.
     */
    private hovered = false;

    constructor(readonly vdocument: Document) {}

    abstract isDown: boolean;
    abstract getEventData(raw: RawEvent): GuiEvent;
    abstract lookupEleByPointer(x: number, y: number): Element | undefined;

    /** Stores the position of the pointer for `repeatCheckPointer`. */
    follow({ clientX, clientY }: RawEvent) {
        this.currX = clientX;
        this.currY = clientY;
    }

    startMoveCheckLoop() {
        this.pointerPositionCheckLoop ??= setInterval(
            () => this.repeatCheckPointer(),
            HoverEvents.CheckPointerInterval,
        );
    }

    private createHoverEvent(source: Element): GuiEvent {
        return { ...this.getEventData({ clientX: this.currX, clientY: this.currY }), source };
    }

    repeatCheckPointer() {
        // Nothing is entered or left during a press. If the pointer moved meanwhile, the stored
        // position still differs, so the first tick after the release catches up.
        if (!this.isDown && (this.currX !== this.lastX || this.currY !== this.lastY)) {
            this.lastX = this.currX;
            this.lastY = this.currY;
            this.enterElement(this.lookupEleByPointer(this.currX, this.currY));
        }
        const candidate = this.hoveringEle;
        if (!candidate || this.hovered || now() - this.hoverStartTime < HoverEvents.HoverWaitTime) return;
        this.hovered = true;
        this.hoverFire(candidate);
    }

    private enterElement(element: Element | undefined) {
        // A destroyed element gets neither `out` nor `leave`.
        if (this.lastElement?.isDestroy) this.lastElement = undefined;
        const before = this.lastElement;
        if (element === before) return;
        if (before) this.outFire(before);
        const candidate = element && this.overFire(element);
        if (before) this.leaveFire(before);
        this.lastElement = element;
        if (candidate === this.hoveringEle) return;
        const replaces = this.hoveringEle !== undefined;
        this.tryCancelHover();
        this.hoveringEle = candidate;
        // After an earlier candidate there is no wait: the start is set back by 600 ms, so the
        // check in the same tick finds 600, which isn't less, and sends `hover` at once.
        this.hoverStartTime = now() - (replaces ? HoverEvents.HoverWaitTime : 0);
    }

    tryCancelHover() {
        const element = this.hoveringEle;
        if (element && this.hovered && !element.isDestroy) this.hovercancelFire(element);
        this.hoveringEle = undefined;
        this.hovered = false;
    }

    hoverFire(element: Element) {
        element.hover(this.createHoverEvent(element));
    }

    hovercancelFire(element: Element) {
        element.hovercancel(this.createHoverEvent(element));
    }

    overFire(element: Element) {
        // Must be read before the next line sets the flag.
        const entered = (element.state & ElementState.Enter) === 0;
        element.state |= ElementState.Enter;
        return element.over(this.createHoverEvent(element), entered);
    }

    outFire(element: Element) {
        element.out(this.createHoverEvent(element));
    }

    leaveFire(element: Element) {
        element.leave(this.createHoverEvent(element));
    }
}
