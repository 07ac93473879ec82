export interface CreateEvent {
    id: number;
}
export interface ModifyEvent {
    /** Undefined if a `Single` has changed. */
    id: number;
    field: string;
}
export type DestroyEvent = CreateEvent;

/** Base of all stores. Listeners run synchronously inside the write, in the order in which they were added. */
export class Notify {
    createListners: ((event: CreateEvent) => void)[] = [];
    modifyListners: ((event: ModifyEvent) => void)[] = [];
    destroyListners: ((event: DestroyEvent) => void)[] = [];

    addCreateListener(listener: (event: CreateEvent) => void) {
        this.createListners.push(listener);
    }

    addModifyListener(listener: (event: ModifyEvent) => void) {
        this.modifyListners.push(listener);
    }

    addDestroyListener(listener: (event: DestroyEvent) => void) {
        this.destroyListners.push(listener);
    }

    createEvent(id: number) {
        if (this.createListners.length !== 0) emit(this.createListners, { id });
    }

    modifyEvent(id: number, field: string) {
        if (this.modifyListners.length !== 0) emit(this.modifyListners, { id, field });
    }

    destroyEvent(id: number) {
        if (this.destroyListners.length !== 0) emit(this.destroyListners, { id });
    }
}

function emit<E>(listeners: ((event: E) => void)[], event: E) {
    // Read the length in each pass: a listener that is added during the event is called as well.
    for (let i = 0; i < listeners.length; i++) listeners[i](event);
}
