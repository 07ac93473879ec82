import { afterAll, expect, it } from 'vitest';
import { sounds } from '../content/sounds/all';
import { RATE } from '../content/sounds/kit';
import { encodeFlac } from '../tools/sounds/flac';
import { closeBrowser, openGame } from './game';

afterAll(closeBrowser);

it('each part of a sound says how fast it is played: Safari hears nothing else', () => {
    const file = encodeFlac(sounds[Object.keys(sounds)[0]](), RATE);
    const frames = file.subarray(42);
    expect([...frames.subarray(0, 2)]).toEqual([0xff, 0xf8]);
    expect(frames[2] & 15).toBe(6);
});

it('a browser hears every sound just as it was made', async () => {
    const game = await openGame();
    const decode = ([names, rate]: [string[], number]) =>
        Promise.all(
            names.map(async (name) => {
                const file = await fetch(`/app_a/music/music/${name}.mp3`);
                const context = new OfflineAudioContext(1, 1, rate);
                const { duration, ...sound } = await context
                    .decodeAudioData(await file.arrayBuffer())
                    .then((buffer) => ({
                        duration: buffer.duration,
                        samples: buffer.getChannelData(0),
                    }));
                const { samples } = sound;
                return {
                    duration,
                    picked: Array.from({ length: 200 }, (_, i) => samples[Math.floor((i * samples.length) / 200)]),
                };
            }),
        );
    const heard = await game.page.evaluate(decode, [Object.keys(sounds), RATE] as [string[], number]);
    Object.entries(sounds).forEach(([name, perform], i) => {
        const wave = perform();
        expect(heard[i].duration, name).toBeCloseTo(wave.length / RATE, 6);
        const off = heard[i].picked.map((value, at) => Math.abs(value - wave[Math.floor((at * wave.length) / 200)]));
        expect(Math.max(...off), name).toBeLessThan(0.001);
    });
    await game.close();
});
