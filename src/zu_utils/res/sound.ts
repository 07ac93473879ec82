import { StateType, ZuAudio } from 'zu_sys/media/audio';
import { retry } from 'zu_sys/net/retry';
import { now } from 'zu_sys/util/time';
import { reportFailure } from 'zu_utils/util/failure';
import { RES_AUDIO } from './kinds';
import { type Res, ResTab } from './res_mgr';

export { StateType };

const MODULE = 'zu_utils/res/sound';
const resTab = new ResTab();

/** Loaded tracks by path. They are never freed. */
const audioMap = new Map<string, ZuAudio>();
let current: { path: string } | undefined;

/** Background music: one track at a time, by the path of its file. */
export const BGMusic = {
    audioMap,
    server: 'null',

    play(path: string, volume = 1, loop = true, delay = 0, extra?: unknown) {
        if (!BGMusic.server) throw new Error('set server first!');
        if (path === current?.path) return console.warn(`${path} is playing`);
        BGMusic.stop();
        const track = { path };
        const start = (sound: ZuAudio) => {
            if (track === current) sound.playAsBGM(volume, loop, delay, extra);
        };
        current = track;
        const sound = audioMap.get(path);
        if (sound) start(sound);
        else loadTrack(track).then((loaded) => loaded && start(loaded));
    },

    /** Stops the current track, even if it is still loading. */
    stop() {
        if (current) withTrack(current.path, (sound) => sound.stopAsBGM());
        current = undefined;
    },

    pause(path: string) {
        withTrack(path, (sound) => sound.pauseAsBGM());
    },

    /** Mutes or unmutes all sounds; on mini-game hosts only background tracks. */
    setMuted(flag: boolean) {
        ZuAudio.enable(!flag);
    },
};

function withTrack(path: string, act: (sound: ZuAudio) => void) {
    const sound = audioMap.get(path);
    if (sound) act(sound);
    else console.warn(`${path} not found`);
}

async function loadTrack(track: { path: string }): Promise<ZuAudio | undefined> {
    const { path } = track;
    const isWanted = () => track === current;
    const report = (error: unknown) => reportFailure(MODULE, error);
    try {
        const { link } = await retry(() => resTab.load(RES_AUDIO, path), isWanted, report);
        audioMap.set(path, link);
        return link;
    } catch {
        // Another track was started, or the music was stopped.
        return undefined;
    }
}

/**
 * Maximum loading time of a sound effect. One that takes longer isn't played: after a slow download, the sounds of many
 * taps would play together.
 */
const MAX_DELAY_MS = 1000;

/** References that keep sounds in the cache while they are playing. */
const activeRefs = new Map<ZuAudio, Res<ZuAudio>[]>();

/** Short sounds by the path of their file. */
export const SoundResMgr = {
    resTab,

    async play(path: string, volume = 1, delay = 0, repeat = 0, repeatDelay = 0): Promise<void> {
        try {
            const start = now();
            const res = await resTab.load(RES_AUDIO, path);
            if (now() - start > MAX_DELAY_MS) return void resTab.delete(res);
            const sound = res.link;
            activeRefs.set(sound, [...(activeRefs.get(sound) ?? []), res]);
            sound.volume = volume;
            sound.onended = () => releaseWhenSilent(sound);
            sound.play(delay, repeat, repeatDelay);
        } catch (error) {
            reportFailure(MODULE, error);
        }
    },

    stop() {},
};

function releaseWhenSilent(sound: ZuAudio) {
    if (sound.arr.length !== 0) return;
    for (const res of activeRefs.get(sound) ?? []) resTab.delete(res);
    activeRefs.delete(sound);
}
