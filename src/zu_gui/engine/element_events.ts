import type { ListenerList } from 'zu_utils/util/event';
import { reportFailure } from 'zu_utils/util/failure';
import { ElementState } from './datastruct';
import type { Element } from './element';
import { EventTypes, type GuiEvent, ListenerListMgr } from './event_base';
import { Tools } from './tools';

export type GuiListener = (event: GuiEvent) => void;

const kinds: string[] = [
    EventTypes.up,
    EventTypes.down,
    EventTypes.click,
    EventTypes.move,
    EventTypes.dbclick,
    EventTypes.longTap,
    EventTypes.multiPointer,
    EventTypes.scroll,
    EventTypes.blur,
    EventTypes.focus,
    EventTypes.hover,
    EventTypes.hovercancel,
    EventTypes.over,
    EventTypes.enter,
    EventTypes.out,
    EventTypes.leave,
];

/** Events that go up from element to element until one stops them. */
type Bubbling = 'down' | 'click' | 'move' | 'longTap' | 'dbclick' | 'multipointer';

/** Listeners of an element, and how events pass through it. */
export abstract class ElementEvents {
    /** The element under which it was attached; events go up to it. */
    parentNode?: Element;
    state = 0;
    private listeners = new Map<string, ListenerList<GuiEvent>>();

    private get self() {
        return this as unknown as Element;
    }

    addEventListener(kind: string, listener: GuiListener) {
        if (!kinds.includes(kind)) return;
        let list = this.listeners.get(kind);
        if (!list) {
            list = ListenerListMgr.create<GuiEvent>();
            this.listeners.set(kind, list);
        }
        list.add(listener);
    }

    removeEventListener(kind: string, listener: GuiListener) {
        const list = this.listeners.get(kind);
        list?.remove(listener);
        if (!list || list.size()) return;
        this.listeners.delete(kind);
        ListenerListMgr.recycle(list);
    }

    private tell(kind: string, event: GuiEvent) {
        for (const listener of this.listeners.get(kind)?.list ?? []) {
            try {
                listener(event);
            } catch (error) {
                reportFailure('zu_gui/engine/element', error);
            }
        }
    }

    private bubble(handler: Bubbling, kind: string, event: GuiEvent) {
        event.current = this.self;
        if (!event.isOnlyBubble) this.tell(kind, event);
        if (event.isPostprocess) return;
        event.path.push(this.self);
        if (!event.stopPropagation) this.parentNode?.[handler](event);
    }

    down(event: GuiEvent) {
        this.bubble('down', EventTypes.down, event);
    }

    click(event: GuiEvent) {
        this.bubble('click', EventTypes.click, event);
    }

    move(event: GuiEvent) {
        if (event.isOnlyBubble) Tools.log('move', 'isOnlyBubble');
        this.bubble('move', EventTypes.move, event);
    }

    longTap(event: GuiEvent) {
        this.bubble('longTap', EventTypes.longTap, event);
    }

    dbclick(event: GuiEvent) {
        this.bubble('dbclick', EventTypes.dbclick, event);
    }

    multipointer(event: GuiEvent) {
        this.bubble('multipointer', EventTypes.multiPointer, event);
    }

    /** A release can't be stopped: whoever heard the press must hear its end. */
    up(event: GuiEvent) {
        event.current = this.self;
        if (!event.isOnlyBubble) this.tell(EventTypes.up, event);
        if (event.isPostprocess) return;
        event.path.push(this.self);
        this.parentNode?.up(event);
    }

    /** Gives the nearest element on the way up that waits for a hover. */
    over(event: GuiEvent, entered: boolean): Element | undefined {
        event.current = this.self;
        if (!event.isOnlyBubble) this.tell(EventTypes.over, event);
        const above = event.isPostprocess || event.stopPropagation ? undefined : this.parentNode?.over(event, entered);
        this.state |= ElementState.Over;
        if (entered) {
            event.current = this.self;
            if (!event.isOnlyBubble) this.tell(EventTypes.enter, event);
        }
        return this.listeners.has(EventTypes.hover) ? this.self : above;
    }

    out(event: GuiEvent) {
        event.current = this.self;
        if (!event.isOnlyBubble) this.tell(EventTypes.out, event);
        if (!event.isPostprocess && !event.stopPropagation) this.parentNode?.out(event);
        this.state &= ~ElementState.Over;
    }

    leave(event: GuiEvent) {
        event.current = this.self;
        if (this.state & ElementState.Over) return;
        this.state &= ~ElementState.Enter;
        if (!event.isOnlyBubble) this.tell(EventTypes.leave, event);
    }

    hover(event: GuiEvent) {
        event.current = this.self;
        this.tell(EventTypes.hover, event);
    }

    hovercancel(event: GuiEvent) {
        event.current = this.self;
        this.tell(EventTypes.hovercancel, event);
    }

    scroll(event: GuiEvent) {
        event.current = this.self;
        this.tell(EventTypes.scroll, event);
    }

    focus(event: GuiEvent) {
        event.current = this.self;
        this.tell(EventTypes.focus, event);
    }

    blur(event: GuiEvent) {
        event.current = this.self;
        this.tell(EventTypes.blur, event);
    }

    /** A wheel that moved something is told to its scroll listeners; any other goes to the container above. */
    wheel(event: GuiEvent) {
        event.current = this.self;
        if (event.stopPropagation) this.scroll(event);
        else this.parentNode?.wheel(event);
    }
}
