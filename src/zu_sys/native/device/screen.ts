/*
 * Binds the screen's exports to shared silent functions, without any device call here.
 */
import { never, nothing } from '../silent';

export const setBrightness = never;
export const getBrightness = never;
export const setKeepOn = never;
export const onUserCaptureScreen = nothing;
