type Callback = (...args: never[]) => void;

const EVERY_MASK = -1;

/** One registration at an `Observable`. */
export class Observer {
    unregisterOnNextCall = false;
    /** Whether the observer has been removed. It stays in the list until the next microtask. */
    leaving = false;

    constructor(
        readonly callback: Callback,
        readonly mask: number,
        readonly scope: object | null,
    ) {}
}

/** A list of callbacks. Each receives the notifications that match its mask. */
export class Observable {
    private observers: Observer[] = [];

    add(
        callback?: Callback | null,
        scope: object | null = null,
        mask = EVERY_MASK,
        insertFirst = false,
        unregisterOnNextCall = false,
    ): Observer | null {
        if (!callback) return null;
        const observer = new Observer(callback, mask, scope);
        observer.unregisterOnNextCall = unregisterOnNextCall;
        if (insertFirst) this.observers.unshift(observer);
        else this.observers.push(observer);
        return observer;
    }

    addOnce(callback: Callback): Observer | null {
        return this.add(callback, null, EVERY_MASK, false, true);
    }

    remove(observer: Observer | null): boolean {
        if (!observer || !this.observers.includes(observer)) return false;
        this.removeLater(observer);
        return true;
    }

    /** Callbacks with a scope receive the data as separate arguments, the others as one argument. */
    notifyObservers(eventData?: unknown, mask = EVERY_MASK): boolean {
        // The length is read each time, since callbacks appended meanwhile are called too.
        for (let i = 0; i < this.observers.length; i++) {
            const observer = this.observers[i];
            if (observer.leaving || !(observer.mask & mask)) continue;
            if (observer.scope) observer.callback.apply(observer.scope, (eventData ?? []) as never[]);
            else observer.callback(eventData as never);
            if (observer.unregisterOnNextCall) this.removeLater(observer);
        }
        return true;
    }

    private removeLater(observer: Observer): void {
        observer.unregisterOnNextCall = false;
        observer.leaving = true;
        queueMicrotask(() => {
            this.observers = this.observers.filter((other) => other !== observer);
        });
    }
}
