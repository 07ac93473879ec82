import { beforeEach, describe, expect, it, vi } from 'vitest';

class FakeNode {
    gain = { value: 1 };
    connect = vi.fn((to: FakeNode) => to);
    disconnect = vi.fn();
}

class FakeSource extends FakeNode {
    loop = false;
    onended?: (event: unknown) => void;
    start = vi.fn();
    stop = vi.fn();
}

class FakeContext {
    static all: FakeContext[] = [];
    currentTime = 10;
    destination = new FakeNode();
    sources: FakeSource[] = [];
    gains: FakeNode[] = [];
    resume = vi.fn();
    suspend = vi.fn();

    constructor() {
        FakeContext.all.push(this);
    }

    createBufferSource() {
        this.sources.push(new FakeSource());
        return this.sources.at(-1)!;
    }

    createGain() {
        this.gains.push(new FakeNode());
        return this.gains.at(-1)!;
    }
}

const newSound = async () => {
    vi.resetModules();
    const { ZuAudio } = await import('./audio');
    const sound = new ZuAudio({ duration: 4 } as AudioBuffer);
    const context = ZuAudio.context as unknown as FakeContext;
    return { ZuAudio, sound, context, music: ZuAudio.contextBGM as unknown as FakeContext };
};

beforeEach(() => vi.stubGlobal('AudioContext', FakeContext));

describe('a sound', () => {
    it('repeats the given number of times, with a delay before each', async () => {
        const { sound, context } = await newSound();
        sound.onended = vi.fn();
        sound.play(0.5, 2, 1);
        for (let i = 0; i < 3; i++) {
            expect(sound.onended).not.toBeCalled();
            context.sources[i].onended!({});
        }
        expect(context.sources.map(({ start }) => start.mock.calls[0][0])).toEqual([10.5, 11, 11]);
        expect(sound.onended).toBeCalledTimes(1);
        expect(sound.arr).toEqual([]);
    });

    it('is silent at volume 0', async () => {
        const { sound, context, music } = await newSound();
        sound.volume = 0;
        sound.play();
        sound.playAsBGM(0);
        expect([context.gains[0].gain.value, music.gains[0].gain.value]).toEqual([0, 0]);
    });

    it('stays off when it begins while all sound is off', async () => {
        vi.resetModules();
        const { ZuAudio } = await import('./audio');
        const count = FakeContext.all.length;
        await ZuAudio.enable(false);
        expect(FakeContext.all).toHaveLength(count);
        expect((ZuAudio.context as unknown as FakeContext).suspend).toBeCalled();
        await ZuAudio.enable(true);
        expect((ZuAudio.context as unknown as FakeContext).resume).toBeCalled();
    });

    it('can also be a background track, which continues after a stop or pause', async () => {
        const { sound, context, music } = await newSound();
        sound.play();
        sound.playAsBGM();
        const [{ connect, disconnect }] = music.gains;
        for (const silence of [() => sound.pauseAsBGM(), () => sound.stopAsBGM()]) {
            silence();
            sound.playAsBGM();
        }
        expect([connect, disconnect].map(({ mock }) => mock.calls.length)).toEqual([3, 2]);
        expect(music.sources).toHaveLength(1);
        expect(music.sources[0].stop).not.toBeCalled();
        expect(context.sources[0].stop).not.toBeCalled();
        sound.destroy();
        expect(context.sources[0].stop).toBeCalled();
        expect(music.sources[0].stop).toBeCalled();
    });

    it('continues after a pause, and restarts after a stop', async () => {
        const { context } = await newSound();
        const { AudioPlayCfg, StateType } = await import('./audio');
        const play = new AudioPlayCfg(context as unknown as AudioContext, { duration: 4 } as AudioBuffer);
        const states = [play.getState()];
        play.loop = true;
        play.play(1, 0, 1);
        context.currentTime += 5;
        states.push(play.getState());
        play.pause();
        states.push(play.getState());
        expect(play.pauseTime).toBe(2);
        play.play();
        play.stop();
        play.play();
        expect(states).toEqual([StateType.READY, StateType.PLAY, StateType.PAUSE]);
        expect(context.sources.map(({ start }) => start.mock.calls[0][1])).toEqual([1, 2, 0]);
    });

    it('restarts as a background track after it has ended', async () => {
        const { sound, music } = await newSound();
        sound.playAsBGM(1, false);
        music.sources[0].onended!({});
        sound.playAsBGM(1, false);
        expect(music.sources).toHaveLength(2);
    });
});
