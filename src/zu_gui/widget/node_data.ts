import type { GuiListener } from 'zu_gui/engine/element_events';
import type { GuiEvent } from 'zu_gui/engine/event_base';
import type { Data, Widget } from './widget';

/** A function made from the text of an event attribute in a template, such as `pick(e.x)`. */
export type Handler = (event: Data, widget: Widget) => unknown;

export type NativeListener = GuiListener & { vnode?: unknown };

export interface ListenerRecord {
    type: string;
    listener: NativeListener;
    handler: (event: GuiEvent) => unknown;
    /** Further listeners of a gesture that needs several events. */
    listeners?: { type: string; listener: GuiListener }[];
}

/** Settings for one type of event of a node. */
export interface EventAttr {
    /** Minimum time between two events that are handled, in milliseconds. */
    interval?: number;
    stop?: boolean;
    prevent?: boolean;
    nextTime?: number;
}

/** Data that the painter stores with a virtual node. */
export class NodeData {
    /** Last applied values, by name. */
    style?: Record<string, unknown> = undefined;
    attrs?: Record<string, unknown> = undefined;
    /** The bound events: each node, followed by its event names and handler texts. */
    events: (string | object)[] = [];
    nativeEventList: ListenerRecord[] = [];
    nativeEventMap?: Map<string, ListenerRecord> = undefined;
    eventMap?: Map<string, Handler> = undefined;
    eventAttr?: Record<string, EventAttr> = undefined;
    plugin?: Record<string, unknown> = undefined;
    /** Whether new props are merged into the existing ones. */
    propsUpdate = false;
    r_inneStyle?: unknown = undefined;
}
