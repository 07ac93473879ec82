import { afterAll, expect, it } from 'vitest';
import { sounds } from '../content/sounds/all';
import { RATE } from '../content/sounds/kit';
import { closeBrowser, openGame } from './game';

afterAll(closeBrowser);

/** Number of samples that are compared in each sound. */
const COUNT = 1000;

const loudnessOf = (samples: ArrayLike<number>) =>
    Math.sqrt(Array.from(samples).reduce((sum, value) => sum + value ** 2, 0) / samples.length);

it('a browser decodes every sound at its exact length, without a delay', async () => {
    const game = await openGame();
    const decode = ([names, rate, count]: [string[], number, number]) =>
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
                    picked: Array.from({ length: count }, (_, i) => samples[Math.floor((i * samples.length) / count)]),
                };
            }),
        );
    const heard = await game.page.evaluate(decode, [Object.keys(sounds), RATE, COUNT] as [string[], number, number]);
    Object.entries(sounds).forEach(([name, perform], i) => {
        const wave = perform();
        expect(heard[i].duration, name).toBeCloseTo(wave.length / RATE, 6);
        const errors = heard[i].picked.map((value, at) => value - wave[Math.floor((at * wave.length) / COUNT)]);
        // The encoder makes all sounds 5 % quieter, and changes noise most: the building site by 17 %.
        expect(loudnessOf(errors) / loudnessOf(wave), name).toBeLessThan(0.2);
    });
    await game.close();
});
