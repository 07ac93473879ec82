type Listener = (event: object) => void;

/** Emits events in the same way as DOM objects: "load", for example, to `onload` and to the listeners of "load". */
export class Emitter {
    private readonly listeners = new Map<string, Set<Listener>>();

    addEventListener(type: string, listener: Listener) {
        const set = this.listeners.get(type) ?? new Set();
        this.listeners.set(type, set.add(listener));
    }

    removeEventListener(type: string, listener: Listener) {
        this.listeners.get(type)?.delete(listener);
    }

    protected emit(type: string, values: object = {}) {
        const event = { type, target: this, ...values };
        (this as unknown as Record<string, Listener | null | undefined>)[`on${type}`]?.(event);
        for (const listener of [...(this.listeners.get(type) ?? [])]) listener.call(this, event);
    }
}
