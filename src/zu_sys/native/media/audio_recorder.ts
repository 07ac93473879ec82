import { all, never, nothing } from '../silent';

export enum SampleRate {
    N8000 = 8000,
    N11025 = 11025,
    N12000 = 12000,
    N16000 = 16000,
    N22050 = 22050,
    N24000 = 24000,
    N32000 = 32000,
    N44100 = 44100,
    N48000 = 48000,
}

export enum Format {
    Mp3 = 'mp3',
    Aac = 'aac',
    Wav = 'wav',
    Pcm = 'PCM',
}

export const RecorderManager = {
    ...all(never, 'getRecorderManager', 'start', 'pause', 'resume', 'stop'),
    ...all(nothing, 'onStart', 'onPause', 'onResume', 'onStop', 'onError'),
    ...all(nothing, 'onFrameRecorded', 'onInterruptionBegin', 'onInterruptionEnd'),
};
