import { all, never, nothing } from '../native/silent';

export { Format, SampleRate } from '../native/util/enum';

export const getRecorderManager = never;

export const RecorderManager = {
    ...all(never, 'start', 'pause', 'resume', 'stop'),
    ...all(nothing, 'onStart', 'onPause', 'onResume', 'onStop', 'onError'),
    ...all(nothing, 'onFrameRecorded', 'onInterruptionBegin', 'onInterruptionEnd'),
};
