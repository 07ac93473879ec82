import { all, never, nothing } from '../native/silent';

export { ErrCode } from '../native/util/enum';

const events = [
    'Canplay',
    'Ended',
    'Error',
    'Pause',
    'Play',
    'Seeked',
    'Seeking',
    'Stop',
    'TimeUpdate',
    'Waiting',
] as const;
type EventMethods = Record<`${'on' | 'off'}${(typeof events)[number]}`, typeof nothing>;

const eventMethods = all(nothing, ...events.flatMap((event) => [`on${event}`, `off${event}`])) as EventMethods;

/** Replaces the audio player that other hosts have. The game plays its sounds through `ZuAudio`. */
class SilentSound {
    readonly destroy = never;
    readonly pause = never;
    readonly play = never;
    readonly seek = never;
    readonly stop = never;

    constructor() {
        Object.assign(this, eventMethods);
    }
}

export const InnerAudioContext = SilentSound as new () => SilentSound & EventMethods;
export type InnerAudioContext = InstanceType<typeof InnerAudioContext>;

export const setInnerAudioOption = (_mixWithOther = true, _obeyMuteSwitch = true) => never();
export const getAvailableAudioSources = never;
export const createInnerAudioContext = never;
