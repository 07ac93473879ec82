import { beforeEach, expect, test, vi } from 'vitest';
import { ZuAudio } from 'zu_sys/media/audio';
import { RES_AUDIO } from './kinds';
import { register } from './res_mgr';
import { BGMusic, SoundResMgr } from './sound';

let trace: string[];
let loads: Record<string, (ok: boolean) => void>;

class Sound {
    arr: number[] = [];
    onended?: () => void;
    constructor(readonly name: string) {}
    playAsBGM = () => trace.push(`+${this.name}`);
    stopAsBGM = () => trace.push(`-${this.name}`);
    pauseAsBGM = () => trace.push(`|${this.name}`);
    play = () => this.arr.push(1);
    destroy() {}
    end() {
        this.arr.pop();
        this.onended?.();
    }
}

const settled = () => new Promise((resolve) => setTimeout(resolve));
const arrive = (path: string, ok = true) => {
    loads[path](ok);
    return settled();
};

beforeEach(() => {
    for (const level of ['warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
    BGMusic.stop();
    BGMusic.audioMap.clear();
    SoundResMgr.resTab.clear();
    trace = [];
    loads = {};
    register(
        RES_AUDIO,
        (_tab, _kind, name) =>
            new Promise((resolve, reject) => {
                loads[name] = (ok) => (ok ? resolve(new Sound(name) as unknown as ZuAudio) : reject('no net'));
            }),
        undefined,
        () => 1,
        true,
    );
});

test('one track at a time: only the last requested one starts', async () => {
    BGMusic.play('a');
    await arrive('a');
    BGMusic.play('a');
    BGMusic.play('b');
    BGMusic.play('c');
    await arrive('b');
    await arrive('c');
    BGMusic.pause('c');
    BGMusic.play('a');
    expect(trace).toEqual(['+a', '-a', '+c', '|c', '-c', '+a']);
    expect(console.warn).toHaveBeenCalledWith('a is playing');
});

test('a track that was stopped while it loaded stays silent', async () => {
    BGMusic.play('a');
    BGMusic.stop();
    expect(console.warn).toHaveBeenCalledWith('a not found');
    await arrive('a');
    expect(trace).toEqual([]);
    BGMusic.play('a');
    expect(trace).toEqual(['+a']);
});

test('a track that fails to load is retried until it succeeds', async () => {
    BGMusic.play('a');
    await arrive('a', false);
    await vi.waitFor(async () => {
        await arrive('a');
        expect(trace).toEqual(['+a']);
    }, 5000);
});

test('a track requested while muted is played afterwards', async () => {
    const enable = vi.spyOn(ZuAudio, 'enable').mockResolvedValue();
    BGMusic.setMuted(true);
    BGMusic.play('a');
    BGMusic.setMuted(false);
    expect(enable.mock.calls).toEqual([[false], [true]]);
    await arrive('a');
    expect(trace).toEqual(['+a']);
});

test('a short sound stays cached until its last playback has ended', async () => {
    SoundResMgr.play('x');
    SoundResMgr.play('x');
    await arrive('x');
    const [{ link }] = SoundResMgr.resTab.resList;
    link.end();
    expect(SoundResMgr.resTab.resList).toHaveLength(2);
    link.end();
    expect(SoundResMgr.resTab.resList).toHaveLength(0);
});

test('a short sound that takes too long to load is skipped, but played the next time', async () => {
    SoundResMgr.play('x');
    const later = performance.now() + 5000;
    const clock = vi.spyOn(performance, 'now').mockReturnValue(later);
    await arrive('x');
    expect(SoundResMgr.resTab.resList).toHaveLength(0);
    SoundResMgr.play('x');
    await settled();
    clock.mockRestore();
    expect(SoundResMgr.resTab.resList[0].link.arr).toHaveLength(1);
});
