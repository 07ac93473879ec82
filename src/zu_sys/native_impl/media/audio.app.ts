import { never } from 'zu_sys/native/silent';
import { Audio, type AudioEvent, type AudioListener, type EventMethods, eventMethods } from '../core/audio.app';

export { ErrCode } from 'zu_sys/native/util/enum';

class AppSound {
    readonly nativeAudio = new Audio();
    srcPromise?: Promise<void>;
    private _src = '';

    constructor() {
        const pass = (kind: 'on' | 'off') => async (event: AudioEvent, listener: AudioListener) => {
            await this.nativeAudio.init();
            this.nativeAudio[`${kind}${event}`](listener);
        };
        Object.assign(this, eventMethods(pass('on'), pass('off')));
    }

    get src() {
        return this._src;
    }

    set src(source: string) {
        this._src = source;
        this.srcPromise = this.load(source);
        // Avoids an unhandled rejection: `play` reports the error.
        this.srcPromise.catch(() => {});
    }

    play = () => this.whenLoaded((audio) => audio.play());
    pause = () => this.whenLoaded((audio) => audio.pause());
    stop = () => this.whenLoaded((audio) => audio.stop());
    seek = (position: number) => this.whenLoaded((audio) => audio.seek(position));

    async destroy() {
        await this.nativeAudio.init();
        this.nativeAudio.destroy();
        this.nativeAudio.dispose();
    }

    private async load(source: string) {
        await this.nativeAudio.init();
        await new Promise<void>((resolve, reject) => this.nativeAudio.initAudio(source, () => resolve(), reject));
    }

    private async whenLoaded(act: (audio: Audio) => void) {
        if (!this.srcPromise) throw 'not load';
        await this.nativeAudio.init();
        await this.srcPromise;
        act(this.nativeAudio);
    }
}

/** A sound that the wrapper app plays. It is loaded by setting `src`. */
export const InnerAudioContext = AppSound as new () => AppSound & EventMethods<Promise<void>>;
export type InnerAudioContext = InstanceType<typeof InnerAudioContext>;

export const createInnerAudioContext = () => new InnerAudioContext();

export const setInnerAudioOption = never;
export const getAvailableAudioSources = never;
