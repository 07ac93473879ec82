import { beforeEach, expect, it, vi } from 'vitest';
import { ZuAudio } from './audio.minigame';

const players: ReturnType<typeof makePlayer>[] = [];
let endInterruption = () => {};

const makePlayer = () => {
    const ends: (() => void)[] = [];
    return {
        src: '',
        loop: false,
        volume: 0,
        startTime: 0,
        currentTime: 0,
        play: vi.fn(),
        pause: vi.fn(),
        stop: vi.fn(),
        destroy: vi.fn(),
        onEnded: (listener: () => void) => ends.push(listener),
        onError: () => {},
        end: () => ends.forEach((listener) => void listener()),
    };
};

beforeEach(() => {
    players.length = 0;
    vi.stubGlobal('wx', {
        onAudioInterruptionEnd: (listener: () => void) => {
            endInterruption = listener;
        },
        createInnerAudioContext: () => {
            players.push(makePlayer());
            return players.at(-1);
        },
    });
});

it('repeats a sound the given number of times, then releases the player', () => {
    const sound = new ZuAudio('a.mp3');
    sound.onended = vi.fn();
    sound.play(0.5, 2, 1);
    const [player] = players;
    for (let i = 0; i < 3; i++) player.end();
    expect(player.play).toBeCalledTimes(3);
    expect(sound.onended).toBeCalledTimes(1);
    expect(player.destroy).toBeCalled();
    expect(sound.arr).toEqual([]);
});

it('pauses the music with the game, and resumes it at the same position and volume, also after a second track', async () => {
    const [music, building] = ['music.mp3', 'build.mp3'].map((path) => new ZuAudio(path));
    const plays = () => players.map(({ play }) => play.mock.calls.length);
    const pauses = () => players.map(({ pause }) => pause.mock.calls.length);
    music.playAsBGM(0.4);
    building.playAsBGM();
    expect([music.arr.length, ZuAudio.currBGM]).toEqual([1, building]);
    players[0].currentTime = 7;
    await ZuAudio.enable(false);
    expect(pauses()).toEqual([1, 1]);
    await ZuAudio.enable(true);
    expect([plays(), players[0].startTime, players[0].volume]).toEqual([[2, 2], 7, 0.4]);
    building.stopAsBGM();
    expect(players[1].stop).toBeCalledTimes(1);
    await ZuAudio.enable(false);
    new ZuAudio('late.mp3').playAsBGM();
    await ZuAudio.enable(true);
    expect([pauses(), plays()]).toEqual([
        [2, 1, 0],
        [3, 2, 1],
    ]);
});

it('resumes the music after a call, unless the game is in the background', async () => {
    const music = new ZuAudio('music.mp3');
    music.playAsBGM(0.4);
    const [player] = players;
    player.currentTime = 9;
    endInterruption();
    expect([player.play.mock.calls.length, player.startTime, player.volume]).toEqual([2, 9, 0.4]);
    await ZuAudio.enable(false);
    endInterruption();
    expect(player.play).toBeCalledTimes(2);
    await ZuAudio.enable(true);
    music.destroy();
});
