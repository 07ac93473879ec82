/** Sound players and reward videos of a mini-game host. */
import type { HostAudio, HostVideoAd } from 'zu_sys/host/minigame';

type Listener = (event?: never) => void;

interface Phone {
    readFile(path: string): Uint8Array;
    /** Notifies the game of a host event. */
    emit(event: string): void;
    /** Notifies the test. */
    report(message: object): void;
}

/** Bytes per second of the game's sounds. */
const BYTE_RATE = 48_000 / 8;

const runAll = (listeners: Listener[]) => {
    for (const listener of [...listeners]) listener();
};

/** Whether the host can play the file on all phones. On iPhones, it supports neither FLAC nor Ogg. */
const isPlayable = (file: Uint8Array) => !['fLaC', 'OggS'].includes(String.fromCharCode(...file.subarray(0, 4)));

export const makeSounds = ({ readFile, emit, report }: Phone) => {
    const playing = new Set<HostAudio>();
    /** Whether a call, an alarm or a video has taken the speaker. The host plays nothing for the game then. */
    let isInterrupted = false;

    const reportPlaying = () => report({ playing: [...playing].filter(({ loop }) => loop).map(({ src }) => src) });

    const createInnerAudioContext = (): HostAudio => {
        const ends: Listener[] = [];
        const errors: Listener[] = [];
        let position = 0;
        let startedAt = 0;
        let isPaused = false;
        let timer: ReturnType<typeof setTimeout> | undefined;
        const halt = () => {
            position = player.currentTime;
            clearTimeout(timer);
            if (playing.delete(player)) reportPlaying();
        };
        const end = () => {
            halt();
            isPaused = false;
            runAll(ends);
        };
        const player = {
            src: '',
            loop: false,
            volume: 1,
            startTime: 0,
            duration: 0,
            get currentTime(): number {
                if (!playing.has(player)) return position;
                const time = position + (Date.now() - startedAt) / 1000;
                return player.loop ? time % player.duration : time;
            },
            play() {
                if (isInterrupted || playing.has(player)) return;
                const file = player.src && readFile(player.src);
                if (!file || !isPlayable(file)) return void setTimeout(runAll, 0, errors);
                player.duration = file.length / BYTE_RATE;
                // A paused sound continues where it was, whatever the start time.
                if (!isPaused) position = player.startTime;
                isPaused = false;
                startedAt = Date.now();
                playing.add(player);
                report({ played: player.src, volume: player.volume });
                reportPlaying();
                if (!player.loop) timer = setTimeout(end, (player.duration - position) * 1000);
            },
            pause() {
                isPaused ||= playing.has(player);
                halt();
            },
            stop() {
                isPaused = false;
                halt();
            },
            destroy: () => player.stop(),
            onEnded: (listener: Listener) => void ends.push(listener),
            onError: (listener: Listener) => void errors.push(listener),
        };
        return player;
    };

    /** Pauses every sound. The host never resumes one by itself. */
    const pauseAll = () => {
        for (const player of [...playing]) player.pause();
    };

    const interrupt = (isOn: boolean) => {
        isInterrupted = isOn;
        if (isOn) pauseAll();
        emit(isOn ? 'AudioInterruptionBegin' : 'AudioInterruptionEnd');
    };

    const closes: ((result: { isEnded: boolean }) => void)[] = [];
    const loads: Listener[] = [];
    let isVideoLoaded = false;

    const createRewardedVideoAd = ({ adUnitId }: { adUnitId?: string }): HostVideoAd => ({
        async load() {
            if (!adUnitId) throw { errMsg: 'load:fail no adUnitId' };
            isVideoLoaded = true;
            runAll(loads);
        },
        async show() {
            if (!isVideoLoaded) throw { errMsg: 'show:fail the video is not loaded' };
            isVideoLoaded = false;
            interrupt(true);
            report({ video: true });
        },
        onLoad: (listener) => void loads.push(listener),
        onError() {},
        onClose: (listener) => void closes.push(listener),
    });

    /** Closes the video. `isEnded` is false if the player hasn't watched all of it. */
    const closeVideo = (isEnded: boolean) => {
        interrupt(false);
        for (const listener of closes) listener({ isEnded });
    };

    return { calls: { createInnerAudioContext, createRewardedVideoAd }, pauseAll, interrupt, closeVideo };
};
