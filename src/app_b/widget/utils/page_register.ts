import type { Widget } from 'zu_gui/widget/widget';
import { type Handler, HandlerMap } from 'zu_utils/util/event';

class RegisterEvent {
    private readonly handlers = new HandlerMap();

    /** Adds a handler. If `screen` is given, the handler is removed when that screen closes. */
    add(name: string, handler: Handler, screen?: Widget) {
        this.handlers.add(name, handler);
        screen?.atEnd(() => this.remove(name, handler));
    }

    remove(name: string, handler?: Handler) {
        this.handlers.remove(name, handler);
    }

    notifyMsg(name: string, data?: unknown) {
        this.handlers.notify(name, data);
    }
}

/** Event bus between pages. `REGISTER_KEY` lists the events. */
export const Register = new RegisterEvent();
