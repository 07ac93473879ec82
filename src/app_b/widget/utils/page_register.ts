import type { Widget } from 'zu_gui/widget/widget';
import { type Handler, HandlerMap } from 'zu_utils/util/event';

class RegisterEvent {
    private readonly handlers = new HandlerMap();

    /** A screen's handler leaves with the screen that is given. */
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

/** The bus of pages; its names stand in `REGISTER_KEY`. */
export const Register = new RegisterEvent();
