import { type Handler, HandlerMap } from 'zu_utils/util/event';

class RegisterEvent {
    private readonly handlers = new HandlerMap();

    add(name: string, handler: Handler) {
        this.handlers.add(name, handler);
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
