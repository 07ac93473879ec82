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
type Hearing = Record<`${'on' | 'off'}${(typeof events)[number]}`, typeof nothing>;

const hearing = all(nothing, ...events.flatMap((event) => [`on${event}`, `off${event}`])) as Hearing;

/** Sounds of the host's own player, which this host doesn't have: the game plays its sounds itself. */
class SilentSound {
    readonly destroy = never;
    readonly pause = never;
    readonly play = never;
    readonly seek = never;
    readonly stop = never;

    constructor() {
        Object.assign(this, hearing);
    }
}

export const InnerAudioContext = SilentSound as new () => SilentSound & Hearing;
export type InnerAudioContext = InstanceType<typeof InnerAudioContext>;

export const setInnerAudioOption = (_mixWithOther = true, _obeyMuteSwitch = true) => never();
export const getAvailableAudioSources = never;
export const createInnerAudioContext = never;
