import { ListenerList } from 'zu_utils/util/event';
import type { Element } from './element';

export enum EventTypes {
    up = 'pointerup',
    down = 'pointerdown',
    click = 'pointerclick',
    move = 'pointermove',
    longTap = 'longTap',
    dbclick = 'dbclick',
    multiPointer = 'multipointer',
    wheel = 'wheel',
    scroll = 'scroll',
    change = 'change',
    blur = 'blur',
    focus = 'focus',
    hover = 'hover',
    hovercancel = 'hovercancel',
    over = 'over',
    enter = 'enter',
    out = 'out',
    leave = 'leave',
}

/** What the page's input becomes before it arrives here: places are in the document's units. */
export interface RawEvent {
    clientX: number;
    clientY: number;
    type?: string;
    pointerType?: string;
    pointerId?: number;
    isPrimary?: boolean;
    deltaX?: number;
    deltaY?: number;
    deltaMode?: number;
    preventDefault?: () => void;
    [more: string]: unknown;
}

export type PointerPlace = { x: number; y: number; id: number };

/** What every listener of an element receives. */
export interface GuiEvent {
    x: number;
    y: number;
    type?: string;
    pointerType?: string;
    pointerID: number;
    isPrimary: boolean;
    /** Set by a listener that keeps the event to itself. */
    stopPropagation: boolean;
    preventDefault: () => void;
    timeStamp: number;
    timeNow: number;
    pointers: PointerPlace[];
    /** The elements that it passed, the target first. */
    path: Element[];
    source?: Element;
    current?: Element;
    isSendNextLayer?: boolean;
    /** A second delivery: listeners hear it, and it goes no further. */
    isPostprocess?: boolean;
    /** The element passes it on without telling its own listeners. */
    isOnlyBubble?: boolean;
    lastX?: number;
    lastY?: number;
    deltaX?: number;
    deltaY?: number;
    [more: string]: unknown;
}

/** A snapshot of an event that was dispatched. Its path is the event's own list, so it grows with it. */
export class EventResult {
    x: number;
    y: number;
    _type?: string;
    time: number;
    path: Element[];
    deltaX: number;
    deltaY: number;

    constructor(event: GuiEvent) {
        this.x = event.x;
        this.y = event.y;
        this._type = event.pointerType;
        this.time = event.timeNow;
        this.path = event.path;
        this.deltaX = event.deltaX ?? 0;
        this.deltaY = event.deltaY ?? 0;
    }
}

/** A pointer that went down on an element. */
export class PointerRecord {
    isDown = false;
    isMove = false;
    isClickEffective = false;
    isLongTap = false;
    moveStartX = 0;
    moveStartY = 0;
    currX = 0;
    currY = 0;
    longTapHandler?: ReturnType<typeof setTimeout>;

    constructor(
        readonly pointerID: number,
        readonly isPrimary: boolean,
    ) {}
}

/** Listener lists that elements no longer need. */
export class ListenerListMgr {
    private static pool: ListenerList<never>[] = [];

    static create<T>(): ListenerList<T> {
        return (ListenerListMgr.pool.pop() as ListenerList<T> | undefined) ?? new ListenerList<T>();
    }

    static recycle<T>(list: ListenerList<T>) {
        list.clear();
        ListenerListMgr.pool.push(list as unknown as ListenerList<never>);
    }
}
