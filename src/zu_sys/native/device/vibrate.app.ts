/*
 * Vibrates through the app's native `play`, passing 15 for short and 400 for long.
 */
import { Native } from 'zu_sys/native_impl/core/index.app';
import { oneWayMethod } from 'zu_sys/native_impl/util/facade.app';

const play = oneWayMethod(Native.Vibrate, 'play');

export const vibrateShort = () => play(15);
export const vibrateLong = () => play(400);
