import { all, never, nothing } from '../silent';

export { Format, SampleRate } from '../util/enum';

export const RecorderManager = {
    ...all(never, 'getRecorderManager', 'start', 'pause', 'resume', 'stop'),
    ...all(nothing, 'onStart', 'onPause', 'onResume', 'onStop', 'onError'),
    ...all(nothing, 'onFrameRecorded', 'onInterruptionBegin', 'onInterruptionEnd'),
};
