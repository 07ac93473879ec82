import { Listeners } from '../native/listeners';
import { Interval } from '../native/util/enum';

/** Returns functions to add and remove listeners of a motion sensor. All listeners share the last requested rate. */
export const sensor = <State>(
    subscribe: (listener: (state: State) => void) => void,
    start: (options: { interval: Interval }) => void,
) => {
    const listeners = new Listeners<[State]>(() => subscribe(listeners.notify));
    return {
        register(listener: (state: State) => void, interval: Interval | '' = Interval.Normal) {
            listeners.add(listener);
            if (interval) start({ interval });
        },
        unregister: listeners.remove,
    };
};
