type Listener = (event: never) => void;

const listeners = new Map<string, Listener[]>();

export const addListener = (name: string, listener: Listener) => {
    const list = listeners.get(name);
    if (list) list.push(listener);
    else listeners.set(name, [listener]);
};

/** Removes a listener. If it was added several times, removes the last one. */
export const removeListener = (name: string, listener: Listener) => {
    const list = listeners.get(name);
    const at = list?.lastIndexOf(listener) ?? -1;
    if (at >= 0) list!.splice(at, 1);
};

export const dispatchEvent = (name: string, event: unknown) => {
    // Copies the list, since a listener may remove itself.
    for (const listener of [...(listeners.get(name) ?? [])]) listener(event as never);
};
