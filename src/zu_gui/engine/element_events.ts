/*
 * Stores listeners by type of event and carries events through the element tree. The walk upwards
 * calls the parent's own methods, such as `click`, so overrides in ancestors take part. Two flags
 * change that walk: `isOnlyBubble` skips the listeners but keeps climbing, and `isPostprocess`
 * ends it at the current element. Bits in `element.state` track the pointer: `over` sets one,
 * `out` clears it and `leave` checks it.
 */
import type { ListenerList } from 'zu_utils/util/event';
import { reportFailure } from 'zu_utils/util/failure';
import { ElementState } from './datastruct';
import type { Element } from './element';
import { EventTypes, type GuiEvent, ListenerListMgr } from './event_base';

export type GuiListener = (event: GuiEvent) => void;

/** Types of events that bubble up until a listener stops them. The keys are the `Element` methods that handle them. */
const bubbling = {
    down: EventTypes.down,
    click: EventTypes.click,
    move: EventTypes.move,
    longTap: EventTypes.longTap,
    dbclick: EventTypes.dbclick,
    multipointer: EventTypes.multiPointer,
};

/**
 * The types that `add` accepts. Listeners for other types are dropped without an error.
 */
const kinds: string[] = [
    ...Object.values(bubbling),
    ...[EventTypes.up, EventTypes.scroll, EventTypes.blur, EventTypes.focus, EventTypes.hover, EventTypes.hovercancel],
    ...[EventTypes.over, EventTypes.enter, EventTypes.out, EventTypes.leave],
];

/** Calls the listeners of an element and passes events on to its parent. */
export class ElementEvents {
    /**
     * A type has an entry just as long as it has listeners. `over` relies on this when it uses
     * `has` to look for a hover listener.
     */
    private readonly listeners = new Map<string, ListenerList<GuiEvent>>();

    constructor(private readonly element: Element) {}

    add(kind: string, listener: GuiListener) {
        if (!kinds.includes(kind)) return;
        let list = this.listeners.get(kind);
        if (!list) {
            list = ListenerListMgr.create<GuiEvent>();
            this.listeners.set(kind, list);
        }
        list.add(listener);
    }

    remove(kind: string, listener: GuiListener) {
        const list = this.listeners.get(kind);
        list?.remove(listener);
        if (!list || list.size()) return;
        // The entry goes before the list is recycled, so this element no longer refers to a list
        // that may be handed out again.
        this.listeners.delete(kind);
        ListenerListMgr.recycle(list);
    }

    /** Calls the listeners without bubbling. */
    callListeners(kind: string, event: GuiEvent) {
        event.current = this.element;
        // An error in one listener is reported and the next one still runs. `stopPropagation`
        // doesn't end this loop either; it affects the walk to the parent.
        for (const listener of this.listeners.get(kind)?.list ?? []) {
            try {
                listener(event);
            } catch (error) {
                reportFailure('zu_gui/engine/element', error);
            }
        }
    }

    private callUnlessPassing(kind: string, event: GuiEvent) {
        if (event.isOnlyBubble) event.current = this.element;
        else this.callListeners(kind, event);
    }

    bubble(handler: keyof typeof bubbling, event: GuiEvent) {
        this.callUnlessPassing(bubbling[handler], event);
        if (event.isPostprocess) return;
        // The element is added before its parent is called, so `path` runs from the inside out and
        // includes the element that stopped the event.
        event.path.push(this.element);
        if (!event.stopPropagation) this.element.parentNode?.[handler](event);
    }

    /** Ignores `stopPropagation`: every element that received the press must also receive its end. */
    up(event: GuiEvent) {
        this.callUnlessPassing(EventTypes.up, event);
        if (event.isPostprocess) return;
        event.path.push(this.element);
        this.element.parentNode?.up(event);
    }

    /** Returns the nearest element with a hover listener, from this one up to where a listener stops the event. */
    over(event: GuiEvent, entered: boolean): Element | undefined {
        const { element } = this;
        this.callUnlessPassing(EventTypes.over, event);
        const isLast = event.isPostprocess || event.stopPropagation;
        // The parent is finished before this element's enter listeners run. For a child in a
        // parent, the order is over child, over parent, enter parent, enter child.
        const above = isLast ? undefined : element.parentNode?.over(event, entered);
        element.state |= ElementState.Over;
        if (entered) this.callUnlessPassing(EventTypes.enter, event);
        return this.listeners.has(EventTypes.hover) ? element : above;
    }

    out(event: GuiEvent) {
        this.callUnlessPassing(EventTypes.out, event);
        if (!event.isPostprocess && !event.stopPropagation) this.element.parentNode?.out(event);
        this.element.state &= ~ElementState.Over;
    }

    leave(event: GuiEvent) {
        event.current = this.element;
        // An element that is still under the pointer, or that `over` has marked again, is not
        // left. `leave` therefore has to come after `out` and after `over` for the new target.
        if (this.element.state & ElementState.Over) return;
        this.element.state &= ~ElementState.Enter;
        this.callUnlessPassing(EventTypes.leave, event);
    }
}
