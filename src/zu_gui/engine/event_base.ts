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

/** An input event of the page. Its position has already been converted to layout units. */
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

/** The event that listeners of elements receive. */
export interface GuiEvent {
    x: number;
    y: number;
    type?: string;
    pointerType?: string;
    pointerID: number;
    isPrimary: boolean;
    /** Set to stop the event from bubbling. Elements can't stop `up` events. */
    stopPropagation: boolean;
    preventDefault: () => void;
    timeStamp: number;
    timeNow: number;
    pointers: PointerPlace[];
    /** Elements that have received the event, the target first. */
    path: Element[];
    source?: Element;
    current?: Element;
    isSendNextLayer?: boolean;
    /** Whether the event is sent to single elements, without bubbling. */
    isPostprocess?: boolean;
    /** Whether elements pass the event on without calling their listeners. */
    isOnlyBubble?: boolean;
    lastX?: number;
    lastY?: number;
    deltaX?: number;
    deltaY?: number;
    [more: string]: unknown;
}

/** Snapshot of an event, except for `path`, which is shared with the event. */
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

/** A pointer that was pressed on an element. */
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

/** Object pool of listener lists. */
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
