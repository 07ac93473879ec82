import { Listeners } from '../listeners';
import { Interval } from '../util/enum';

type Motion = { alpha: number; beta: number; gamma: number };

const listeners = new Listeners<[Motion]>(() => wx.onDeviceMotionChange(listeners.tell));

/** All hear as often as the last one wishes. */
export const register = (listener: (motion: Motion) => void, interval: Interval | '' = Interval.Normal) => {
    listeners.add(listener);
    if (interval) wx.startDeviceMotionListening({ interval });
};

export const unregister = listeners.remove;
