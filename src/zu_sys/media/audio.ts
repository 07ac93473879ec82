export * from './video';

export enum StateType {
    INIT,
    READY,
    PLAY,
    PAUSE,
}

let isOn = true;

/**
 * Creates an audio context. Unless sound is off, each touch resumes the context: browsers only start sound after a
 * touch, and phones suspend the context during a call.
 */
function makeContext(): AudioContext | undefined {
    if (typeof AudioContext === 'undefined') return undefined;
    const context = new AudioContext();
    if (!isOn) context.suspend();
    const resume = () => void (isOn && context.state !== 'running' && context.resume());
    for (const touch of ['pointerup', 'touchend', 'keydown']) globalThis.addEventListener?.(touch, resume, true);
    return context;
}

let effects: AudioContext | undefined;
let music: AudioContext | undefined;

/** One playback of a sound. */
export class AudioPlayCfg {
    source?: AudioBufferSourceNode;
    volume?: GainNode;
    readonly startTime: number;
    delay = 0;
    repeat = 0;
    repeatDelay = 0;
    loop = false;
    /** Context time at which the sound would have started if it had played from its beginning. */
    private origin = 0;
    /** Time of the `play` call in milliseconds; 0 while nothing plays. */
    playTime = 0;
    /** Position at which the sound was paused, in seconds. */
    pauseTime = 0;
    onended?: (play: AudioPlayCfg, event: Event) => void;

    constructor(
        readonly context: AudioContext,
        public buffer?: AudioBuffer,
    ) {
        this.startTime = context.currentTime;
    }

    /** Starts the playback, or reconnects one that `disconnect` has muted. */
    play(volume = 1, delay = 0, offset = this.pauseTime) {
        const { context, buffer } = this;
        if (this.source) {
            this.volume?.connect(context.destination);
            console.warn('audio source create too');
        }
        if (this.source || !buffer) return;
        const source = context.createBufferSource();
        const gain = context.createGain();
        source.buffer = buffer;
        source.loop = this.loop;
        gain.gain.value = volume;
        source.connect(gain).connect(context.destination);
        source.onended = (event) => this.end(source, event);
        source.start(delay && context.currentTime + delay, offset);
        this.source = source;
        this.volume = gain;
        this.playTime = Date.now();
        this.origin = context.currentTime + delay - offset;
        this.pauseTime = 0;
    }

    /** The next `play` continues from here. */
    pause() {
        if (!this.source) return;
        const position = Math.max(this.context.currentTime - this.origin, 0);
        this.stop();
        this.pauseTime = this.loop ? position % this.buffer!.duration : position;
    }

    stop() {
        const { source } = this;
        this.release();
        this.pauseTime = 0;
        source?.stop();
    }

    /** Mutes the playback. Whether it pauses or continues silently depends on the browser. */
    disconnect() {
        this.volume?.disconnect();
    }

    destroy() {
        this.stop();
        this.buffer = undefined;
    }

    getState() {
        if (!this.buffer) return StateType.INIT;
        if (this.playTime) return StateType.PLAY;
        return this.pauseTime ? StateType.PAUSE : StateType.READY;
    }

    getDuration() {
        return this.source ? (this.buffer?.duration ?? -1) : -1;
    }

    /** Ignores the end of a source that was stopped: it is no longer the current one. */
    private end(source: AudioBufferSourceNode, event: Event) {
        if (source !== this.source) return;
        this.release();
        this.onended?.(this, event);
    }

    private release() {
        this.disconnect();
        this.source = undefined;
        this.volume = undefined;
        this.playTime = 0;
    }
}

/** A loaded sound. Can play several times in parallel, and as one background track. */
export class ZuAudio {
    /** The background track, then the running playbacks, oldest first. */
    readonly arr: AudioPlayCfg[] = [];
    volume = 1;
    onended?: () => void;
    private track?: AudioPlayCfg;

    constructor(public buffer?: AudioBuffer) {}

    /** Audio context of the effects. Also decodes sound files. */
    static get context(): AudioContext {
        effects ??= makeContext();
        return effects!;
    }

    /** Audio context of the background music. */
    static get contextBGM(): AudioContext {
        music ??= makeContext();
        return music!;
    }

    /** Switches all sound on or off. */
    static async enable(on: boolean) {
        isOn = on;
        await Promise.all([effects, music].map((context) => (on ? context?.resume() : context?.suspend())));
    }

    play(delay = 0, repeat = 0, repeatDelay = 0) {
        // Skips sounds before the first touch. Otherwise they would all start together at that touch.
        if (!this.buffer || ZuAudio.context.state === 'suspended') return this.onended?.();
        const play = new AudioPlayCfg(ZuAudio.context, this.buffer);
        Object.assign(play, { delay, repeat, repeatDelay });
        this.arr.push(play);
        play.onended = () => {
            if (play.repeat-- >= 1) return play.play(this.volume, play.repeatDelay);
            play.destroy();
            this.arr.splice(this.arr.indexOf(play), 1);
            this.onended?.();
        };
        play.play(this.volume, delay);
    }

    playAsBGM(volume = 1, loop = true, ..._more: unknown[]) {
        this.volume = volume;
        if (!this.track) {
            this.track = new AudioPlayCfg(ZuAudio.contextBGM, this.buffer);
            this.arr.unshift(this.track);
        }
        this.track.loop = loop;
        this.track.onended = () => this.onended?.();
        this.track.play(volume);
    }

    /** The next `playAsBGM` continues the track instead of restarting it. */
    stopAsBGM() {
        this.track?.disconnect();
    }

    pauseAsBGM() {
        this.track?.disconnect();
    }

    destroy() {
        for (const play of this.arr) play.destroy();
        this.arr.length = 0;
        this.track = undefined;
        this.buffer = undefined;
    }
}
