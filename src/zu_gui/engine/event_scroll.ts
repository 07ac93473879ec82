/*
 * Feeds wheel deltas to scrollable elements from wheel input, from drags, and from the run that
 * follows a drag. Drags and wheel input leave their outcome in `wheelResult`, which the next event
 * and `trySmoothScroll` read. A smooth run then repeats itself through the document's frame calls,
 * with shrinking deltas, until its duration is over or `stopScroll` removes the pending call.
 * Subclasses create the events and find their targets.
 */
import { now } from 'zu_utils/lang/time';
import type { Element } from './element';
import { EventResult, EventTypes, type GuiEvent, type RawEvent } from './event_base';
import { HoverEvents } from './event_hover';

type Smooth = {
    element: Element;
    event: GuiEvent;
    x: number;
    y: number;
    signX: number;
    signY: number;
    duration: number;
    passed: number;
};

/**
 * Zero counts as positive, which has no effect because the sign is multiplied by a magnitude of 0.
 */
const signOf = (delta: number) => (delta < 0 ? -1 : 1);

/** Scrolls by wheel and by drag. After a drag, a list can keep scrolling. */
export abstract class ScrollEvents extends HoverEvents {
    wheelResult?: EventResult;
    lastDeltaX = 0;
    lastDeltaY = 0;
    curScrollElement?: Element;
    smoothScrollCallBack?: () => void;

    abstract createEvent(raw: RawEvent, kind: EventTypes): GuiEvent;
    abstract pickResult(event: GuiEvent): Element | undefined;
    abstract aim(event: GuiEvent, element: Element): void;

    /**
     * The container is kept after a drag ends, so until this is called, the next drag scrolls the
     * same one instead of looking up its own.
     */
    stopScroll() {
        if (this.smoothScrollCallBack) this.vdocument.removeFramCallBefore(this.smoothScrollCallBack);
        this.smoothScrollCallBack = undefined;
        this.curScrollElement = undefined;
    }

    /** Scrolls the container in which the drag began, even if the pointer has left it. */
    drag(event: GuiEvent, target: Element) {
        const scroller = this.curScrollElement ?? target.getScrollElement();
        scroller?.wheel(event);
        this.curScrollElement = scroller;
        // Saved before `wheelResult` is replaced, so that a drag whose last event has a delta of 0
        // can still continue with the delta before it.
        this.lastDeltaX = this.wheelResult?.deltaX ?? 0;
        this.lastDeltaY = this.wheelResult?.deltaY ?? 0;
        this.wheelResult = new EventResult(event);
    }

    /** Keeps scrolling after a drag, more and more slowly, if the container's `scrollBehavior` is "smooth". */
    trySmoothScroll(event: GuiEvent) {
        const element = this.curScrollElement;
        if (element && !element.isDestroy && element.style._scrollBehavior === 'smooth') {
            const x = this.wheelResult?.deltaX || this.lastDeltaX;
            const y = this.wheelResult?.deltaY || this.lastDeltaY;
            // The larger delta sets the duration: 10 gives 10 / 0.02 = 500 milliseconds.
            const duration = Math.max(Math.abs(x), Math.abs(y)) / 0.02;
            if (!duration) return;
            this.smoothScroll({
                element,
                event: { ...event, deltaX: x, deltaY: y },
                x: Math.abs(x),
                y: Math.abs(y),
                signX: signOf(x),
                signY: signOf(y),
                duration,
                passed: 0,
            });
        }
        this.wheelResult = undefined;
        this.lastDeltaX = 0;
        this.lastDeltaY = 0;
    }

    smoothScroll(run: Smooth) {
        this.smoothScrollCallBack = undefined;
        if (run.passed > run.duration || run.element.isDestroy) return;
        // The share grows from 0 to almost 1 along a sine, and `run.x` stays the starting delta.
        // Halfway through, the share is about 0.71, so a delta of 10 has shrunk to about 2.9.
        const share = Math.sin(((run.passed / run.duration) * 3.14) / 2);
        const time = now();
        const passed = run.passed + time - run.event.timeStamp;
        const x = Math.max(0, run.x - share * run.x);
        const y = Math.max(0, run.y - share * run.y);
        if (!x && !y) return;
        const event: GuiEvent = {
            ...run.event,
            type: EventTypes.wheel,
            pointerType: EventTypes.wheel,
            stopPropagation: false,
            timeStamp: time,
            timeNow: time,
            pointers: [],
            path: [],
            deltaX: x * run.signX,
            deltaY: y * run.signY,
        };
        run.element.wheel(event);
        // The next step gets the new event, whose time stamp is the start of the next interval.
        // The function is stored because `stopScroll` needs the same one to remove it.
        this.smoothScrollCallBack = () => this.smoothScroll({ ...run, event, passed });
        this.vdocument.addFramCallBefore(this.smoothScrollCallBack);
    }

    getEventDataWheel(raw: RawEvent): GuiEvent | undefined {
        // Mode 0 means that the deltas are in pixels. Wheels that report lines or pages are
        // ignored.
        if (raw.deltaMode !== 0) return undefined;
        const event = this.createEvent(raw, EventTypes.wheel);
        const { deltaX = 0, deltaY = 0 } = raw;
        // A wheel without a horizontal axis also scrolls horizontal lists.
        return Object.assign(event, {
            type: raw.type,
            lastX: event.x,
            lastY: event.y,
            deltaX: deltaX || deltaY,
            deltaY,
            pointerID: -1,
            isPrimary: true,
        });
    }

    wheelFire(raw: RawEvent) {
        this.tryCancelHover();
        const event = this.getEventDataWheel(raw);
        if (!event) {
            this.wheelResult = undefined;
            return;
        }
        const element = this.pickResult(event);
        if (!element) return;
        if (this.wheelResult) Object.assign(event, { lastX: this.wheelResult.x, lastY: this.wheelResult.y });
        this.aim(event, element);
        element.wheel(event);
        this.wheelResult = new EventResult(event);
    }
}
