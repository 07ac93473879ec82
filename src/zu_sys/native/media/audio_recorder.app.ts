/*
 * Records through the app's native recorder: `start` initializes it, hands over the settings and
 * begins recording from the callback of that step. Events arrive through listener lists of which
 * only `add` is exposed, so listeners can't be removed through this object.
 */
import { Native } from 'zu_sys/native_impl/core/index.app';
import { listenersTo, oneWayMethod } from 'zu_sys/native_impl/util/facade.app';
import { never, nothing } from '../silent';
import { AudioSource, Format, SampleRate } from '../util/enum';

export { Format, SampleRate } from '../util/enum';

const { AudioRecorder } = Native;
const noValues = (): [] => [];

/** Records from the microphone. */
export const RecorderManager = {
    /** Starts recording once the app is ready for it. */
    async start(
        duration = 60000,
        rate = SampleRate.N8000,
        channels = 2,
        bitRate = 48000,
        format = Format.Aac,
        _frameSize?: number,
        source = AudioSource.Auto,
    ) {
        await AudioRecorder.init();
        // `start` must stay inside the callback, which fires for the settings just passed. The
        // promise doesn't wait for it, so its resolution is no sign that recording has begun.
        // `_frameSize` isn't passed on, but keeps `source` the seventh argument.
        AudioRecorder.initAudioRecorder(duration, rate, channels, bitRate, format, source, () => AudioRecorder.start());
    },

    pause: oneWayMethod(AudioRecorder, 'pause'),
    resume: never,
    stop: oneWayMethod(AudioRecorder, 'stop'),
    onStart: listenersTo(AudioRecorder, 'registerStart', [], noValues).add,
    onPause: listenersTo(AudioRecorder, 'registerPause', [], noValues).add,
    onResume: listenersTo(AudioRecorder, 'registerResume', [], noValues).add,
    onError: listenersTo(AudioRecorder, 'registerError', [], noValues).add,
    onStop: listenersTo(AudioRecorder, 'registerStop', []).add,
    onFrameRecorded: nothing,
    onInterruptionBegin: nothing,
    onInterruptionEnd: nothing,
};

export const getRecorderManager = async () => RecorderManager;
