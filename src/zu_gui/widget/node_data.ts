import type { GuiListener } from 'zu_gui/engine/element_events';
import type { GuiEvent } from 'zu_gui/engine/event_base';
import type { Data, Widget } from './widget';

/** What a handler text became. */
export type Handler = (event: Data, widget: Widget) => unknown;

export type NativeListener = GuiListener & { vnode?: unknown };

export interface ListenerRecord {
    type: string;
    listener: NativeListener;
    handler: (event: GuiEvent) => unknown;
    /** Those of a gesture, which listens to several events. */
    listeners?: { type: string; listener: GuiListener }[];
}

/** How an event of a node is treated. */
export interface EventAttr {
    /** So many milliseconds must pass between two that are handled. */
    interval?: number;
    stop?: boolean;
    prevent?: boolean;
    nextTime?: number;
}

/** What the painter keeps with a virtual node. */
export class NodeData {
    /** What was applied last, by name. */
    style?: Record<string, unknown> = undefined;
    attrs?: Record<string, unknown> = undefined;
    /** Handler texts by event name, as they are bound. */
    events: (string | object)[] = [];
    nativeEventList: ListenerRecord[] = [];
    nativeEventMap?: Map<string, ListenerRecord> = undefined;
    eventMap?: Map<string, Handler> = undefined;
    eventAttr?: Record<string, EventAttr> = undefined;
    plugin?: Record<string, unknown> = undefined;
    /** New props are merged into those that the widget has. */
    propsUpdate = false;
    r_inneStyle?: unknown = undefined;
}
