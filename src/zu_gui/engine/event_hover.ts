import { now } from 'zu_utils/lang/time';
import { ElementState } from './datastruct';
import type { Document } from './document';
import type { Element } from './element';
import type { GuiEvent, RawEvent } from './event_base';
import { gui } from './gui_lib';

/** Finds the element under a pointer, and tells elements that it rests over them. Only a mouse does that. */
export class HoverEvents {
    static HoverWaitTime = 600;
    static CheckPointerInterval = 30;

    /** A primary pointer is pressed. */
    isDown = false;
    currX = 0;
    currY = 0;
    lastX = 0;
    lastY = 0;
    lastElement?: Element;
    hoveringEle?: Element;
    hoverStartTime = 0;
    pointerPositionCheckLoop?: ReturnType<typeof setInterval>;
    private hovered = false;

    constructor(public vdocument: Document) {}

    getEventData(raw: RawEvent): GuiEvent {
        const time = now();
        return {
            ...raw,
            x: raw.clientX,
            y: raw.clientY,
            pointerID: raw.pointerId ?? 0,
            isPrimary: raw.isPrimary ?? false,
            stopPropagation: false,
            preventDefault: () => raw.preventDefault?.(),
            timeStamp: time,
            timeNow: time,
            pointers: [],
            path: [],
        };
    }

    lookupEleByPointer(x: number, y: number): Element | undefined {
        const { scale, uniqueID, elementMap } = this.vdocument;
        return elementMap[gui.query(uniqueID, x * scale, y * scale)];
    }

    startMoveCheckLoop() {
        this.pointerPositionCheckLoop ??= setInterval(
            () => this.repeatCheckPointer(),
            HoverEvents.CheckPointerInterval,
        );
    }

    private hint(source: Element): GuiEvent {
        return { ...this.getEventData({ clientX: this.currX, clientY: this.currY }), source };
    }

    repeatCheckPointer() {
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
        this.hoverStartTime = now() - (replaces ? HoverEvents.HoverWaitTime : 0);
    }

    tryCancelHover() {
        const element = this.hoveringEle;
        if (element && this.hovered && !element.isDestroy) this.hovercancelFire(element);
        this.hoveringEle = undefined;
        this.hovered = false;
    }

    hoverFire(element: Element) {
        element.hover(this.hint(element));
    }

    hovercancelFire(element: Element) {
        element.hovercancel(this.hint(element));
    }

    overFire(element: Element) {
        const entered = (element.state & ElementState.Enter) === 0;
        element.state |= ElementState.Enter;
        return element.over(this.hint(element), entered);
    }

    outFire(element: Element) {
        element.out(this.hint(element));
    }

    leaveFire(element: Element) {
        element.leave(this.hint(element));
    }
}
