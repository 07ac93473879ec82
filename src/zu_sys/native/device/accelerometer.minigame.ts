import { Listeners } from '../listeners';
import { Interval } from '../util/enum';

type Force = { x: number; y: number; z: number };

const listeners = new Listeners<[Force]>(() => wx.onAccelerometerChange(listeners.tell));

/** All hear as often as the last one wishes. */
export const register = (listener: (force: Force) => void, interval: Interval | '' = Interval.Normal) => {
    listeners.add(listener);
    if (interval) wx.startAccelerometer({ interval });
};

export const unregister = listeners.remove;
