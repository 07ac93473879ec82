import type { HostAudio } from '../host/minigame';
import { StateType } from './audio';

export { StateType };

/** One playback of a sound by the host's player, which supports no delay. */
export class AudioPlayCfg {
    readonly startTime: number;
    delay = 0;
    repeat = 0;
    repeatDelay = 0;
    loop = false;
    playTime = 0;
    pauseTime = 0;
    onended?: (play: AudioPlayCfg, event: unknown) => void;
    context?: HostAudio;

    constructor(src: string) {
        const context = wx.createInnerAudioContext();
        context.src = src;
        this.startTime = context.currentTime;
        this.context = context;
        const end = (event: unknown) => {
            if (!this.playTime) return;
            this.playTime = 0;
            this.onended?.(this, event);
        };
        context.onEnded(end);
        context.onError(end);
    }

    play(volume = 1, _delay = 0, offset = 0) {
        const { context } = this;
        if (!context) return;
        context.loop = this.loop;
        context.volume = volume;
        context.startTime = offset || this.pauseTime;
        this.playTime = Date.now();
        this.pauseTime = 0;
        context.play();
    }

    pause() {
        this.pauseTime = Math.max(this.context?.currentTime ?? 0, 0);
        this.context?.pause();
        this.playTime = 0;
    }

    /** Resets a paused sound too, which would otherwise continue where it was. */
    stop() {
        this.context?.stop();
        this.playTime = 0;
        this.pauseTime = 0;
    }

    destroy() {
        if (!this.context) return;
        this.playTime = 0;
        this.context.src = '';
        this.context.destroy();
        this.context = undefined;
    }

    getState() {
        if (this.playTime) return StateType.PLAY;
        return this.pauseTime ? StateType.PAUSE : StateType.READY;
    }

    getDuration() {
        return this.context?.duration ?? -1;
    }
}

let isOn = true;

/**
 * Sounds in use as background tracks, including paused ones, the newest last. There can be several, such as the music
 * and the noise of a building site.
 */
const tracks = new Set<ZuAudio>();

/**
 * Registers a listener that resumes the background tracks after an interruption, such as a phone call: the host pauses
 * them, but doesn't resume them. Further calls do nothing.
 */
let resumeAfterInterruptions = () => {
    resumeAfterInterruptions = () => {};
    wx.onAudioInterruptionEnd?.(() => {
        if (!isOn) return;
        for (const sound of tracks) sound.pauseAsBGM();
        ZuAudio.enable(true);
    });
};

/** A sound file on the device. Can play several times in parallel, and as one background track. */
export class ZuAudio {
    /** The background track, then the running playbacks, oldest first. */
    readonly arr: AudioPlayCfg[] = [];
    volume = 1;
    onended?: () => void;
    private track?: AudioPlayCfg;

    constructor(public src: string) {}

    /** Switches the background tracks on or off. Short sounds aren't affected. */
    static async enable(on: boolean) {
        isOn = on;
        for (const sound of tracks) {
            if (on) sound.track?.play(sound.volume);
            else sound.pauseAsBGM();
        }
    }

    /** The background track that was started last. */
    static get currBGM(): ZuAudio | undefined {
        return [...tracks].at(-1);
    }

    play(delay = 0, repeat = 0, repeatDelay = 0) {
        const play = new AudioPlayCfg(this.src);
        Object.assign(play, { delay, repeat, repeatDelay });
        this.arr.push(play);
        play.onended = () => {
            if (play.repeat-- >= 1) return play.play(this.volume);
            play.destroy();
            this.arr.splice(this.arr.indexOf(play), 1);
            this.onended?.();
        };
        play.play(this.volume);
    }

    playAsBGM(volume = 1, loop = true, ..._more: unknown[]) {
        resumeAfterInterruptions();
        tracks.delete(this);
        tracks.add(this);
        this.volume = volume;
        if (!this.track) {
            this.track = new AudioPlayCfg(this.src);
            this.arr.unshift(this.track);
        }
        this.track.loop = loop;
        this.track.onended = () => {
            if (!loop) tracks.delete(this);
            this.onended?.();
        };
        if (isOn) this.track.play(volume);
    }

    /** The next `playAsBGM` begins at the start. */
    stopAsBGM() {
        this.track?.stop();
        tracks.delete(this);
    }

    /** The next `playAsBGM` continues from here. */
    pauseAsBGM() {
        this.track?.pause();
    }

    destroy() {
        tracks.delete(this);
        for (const play of this.arr) play.destroy();
        this.arr.length = 0;
        this.track = undefined;
    }
}
