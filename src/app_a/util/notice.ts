import type { Widget } from 'zu_gui/widget/widget';
import { type Handler, HandlerMap } from 'zu_utils/util/event';

const bus = new HandlerMap();

/** Hands the data to all who registered under the name, the newest first. */
export function notifyMsg(name: string, data?: unknown) {
    bus.notify(name, data);
}

/** A screen's handler leaves with the screen that is given. */
export function register(name: string, handler: Handler, screen?: Widget) {
    bus.add(name, handler);
    screen?.atEnd(() => unregister(name, handler));
}

/** Without a handler, all of the name leave. */
export function unregister(name: string, handler?: Handler) {
    bus.remove(name, handler);
}
