import { beforeEach, expect, it, vi } from 'vitest';
import { ZuAudio } from './audio.minigame';

const players: ReturnType<typeof makePlayer>[] = [];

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
        destroy: vi.fn(),
        onEnded: (listener: () => void) => ends.push(listener),
        onError: () => {},
        end: () => ends.forEach((listener) => void listener()),
    };
};

beforeEach(() => {
    players.length = 0;
    vi.stubGlobal('wx', {
        createInnerAudioContext: () => {
            players.push(makePlayer());
            return players.at(-1);
        },
    });
});

it('plays again as often as asked, and lets go of the player then', () => {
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

it('pauses the track with the sound of the game, and goes on where it was, as loud as before', async () => {
    const track = new ZuAudio('track.mp3');
    track.playAsBGM(0.4);
    const [player] = players;
    player.currentTime = 7;
    await ZuAudio.enable(false);
    expect(player.pause).toBeCalled();
    const other = new ZuAudio('other.mp3');
    other.playAsBGM();
    expect(players[1].play).not.toBeCalled();
    other.stopAsBGM();
    track.playAsBGM(0.4);
    await ZuAudio.enable(true);
    expect([player.play.mock.calls.length, player.startTime, player.volume]).toEqual([2, 7, 0.4]);
});
