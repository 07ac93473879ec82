import type { Page } from 'playwright-core';
import { afterAll, expect, it } from 'vitest';
import { sounds } from '../content/sounds/all';
import { RATE } from '../content/sounds/kit';
import { closeBrowser, openGame } from './game';
import { openSchool, seeText, takeIn } from './open_school';
import { emptyTill, loadSounds, soundsOfDay } from './sounds_of_day';

afterAll(closeBrowser);

/** Number of samples that are compared in each sound. */
const COUNT = 1000;

const loudnessOf = (samples: ArrayLike<number>) =>
    Math.sqrt(Array.from(samples).reduce((sum, value) => sum + value ** 2, 0) / samples.length);

const waves = Object.entries(sounds).map(([name, perform]): [string, Float32Array] => [name, perform()]);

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
    const decoded = await game.page.evaluate(decode, [Object.keys(sounds), RATE, COUNT] as [string[], number, number]);
    waves.forEach(([name, wave], i) => {
        expect(decoded[i].duration, name).toBeCloseTo(wave.length / RATE, 6);
        const errors = decoded[i].picked.map((value, at) => value - wave[Math.floor((at * wave.length) / COUNT)]);
        // The encoder makes all sounds 5 % quieter, and changes noise most: the building site by 17 %.
        expect(loudnessOf(errors) / loudnessOf(wave), name).toBeLessThan(0.2);
    });
    await game.close();
});

interface Start {
    buffer: AudioBuffer;
    volume: number;
    /** Whether the sound started while the page still handled a press. */
    isAtOnce: boolean;
}

/** Records every sound that the page starts. */
const recordStarts = () => {
    const starts: Start[] = [];
    let isAtOnce = false;
    const noteTouch = () => {
        isAtOnce = true;
        setTimeout(() => {
            isAtOnce = false;
        });
    };
    addEventListener('pointerdown', noteTouch, true);
    const volumes = new WeakMap<AudioNode, GainNode>();
    const { connect } = AudioNode.prototype;
    const { start } = AudioBufferSourceNode.prototype;
    AudioNode.prototype.connect = function (this: AudioNode, ...to: unknown[]) {
        if (to[0] instanceof GainNode) volumes.set(this, to[0]);
        return Reflect.apply(connect, this, to);
    } as typeof connect;
    AudioBufferSourceNode.prototype.start = function (...times) {
        const volume = volumes.get(this)?.gain.value ?? 1;
        // `playOnPhone` starts sounds too, in offline contexts. They don't count.
        if (this.context instanceof AudioContext) starts.push({ buffer: this.buffer!, volume, isAtOnce });
        start.apply(this, times);
    };
    Object.assign(globalThis, { starts });
};

/** Returns the sounds that have started since the last call, with the RMS of their loudest tenth of a second. */
const takeStarts = () => {
    const { starts } = globalThis as unknown as { starts: Start[] };
    /** Plays a sound as a phone's speaker does, without its bass. */
    const playOnPhone = async (buffer: AudioBuffer) => {
        const context = new OfflineAudioContext(1, buffer.length, buffer.sampleRate);
        const source = new AudioBufferSourceNode(context, { buffer });
        source
            .connect(new BiquadFilterNode(context, { type: 'highpass', frequency: 500 }))
            .connect(context.destination);
        source.start();
        return (await context.startRendering()).getChannelData(0);
    };
    const measure = async ({ buffer, volume, isAtOnce }: Start) => {
        const samples = await playOnPhone(buffer);
        const size = Math.min(samples.length, buffer.sampleRate / 10);
        let max = 0;
        for (let from = 0; from + size <= samples.length; from += size / 4) {
            const energy = samples.subarray(from, from + size).reduce((sum, value) => sum + value ** 2, 0);
            max = Math.max(max, energy / size);
        }
        return { duration: buffer.duration, loudness: volume * Math.sqrt(max), isAtOnce };
    };
    return Promise.all(starts.splice(0).map(measure));
};

/** Returns the page coordinates of the centre of an element on the main screen. */
const placeOf = (id: string) => {
    const { getRoot } = _$zu.require('zu_gui/main');
    const { findNodeByAttr } = _$zu.require('zu_gui/widget/vnode');
    const hud = getRoot().children.find(({ name }: { name: string }) => name === 'app_c-main-client-main');
    const element = _$zu.require('zu_gui/widget/painter').getRealNode(findNodeByAttr(hud.tree, 'id', id));
    const { x, y, width, height } = element.getBoundingClientRect();
    return getRoot().vdocument.toScreenPoint(x + width / 2, y + height / 2) as [number, number];
};

it('plays music, clicks, bells and coins of a day on time, and none drowns the music on a phone', async () => {
    const { page, errors, close } = await openSchool({ before: (page: Page) => page.addInitScript(recordStarts) });
    const loudness: Record<string, number> = {};
    const startedSounds = async () => {
        const starts = await page.evaluate(takeStarts);
        return starts.map(({ duration, ...start }) => {
            const [name] = waves.find(([, wave]) => Math.abs(wave.length / RATE - duration) < 0.001)!;
            loudness[name] = start.loudness;
            return start.isAtOnce ? `${name} at once` : name;
        });
    };
    /** Presses a place and leaves it before the release, so that nothing opens. */
    const press = async ([x, y]: [number, number]) => {
        await takeIn(page);
        await page.mouse.move(x, y);
        await page.mouse.down();
        await page.mouse.move(x - 100, y - 100);
        await page.mouse.up();
    };

    await press([200, 400]);
    await expect.poll(startedSounds).toContain('goschool');
    for (const id of ['task', 'flyesAd', 'Ad']) {
        await press(await page.evaluate(placeOf, id));
        expect(await startedSounds(), id).toContain('button at once');
    }
    await press(await seeText(page, '学校秘籍'));
    expect(await startedSounds()).toContain('button at once');

    await page.evaluate(loadSounds);
    // Otherwise, the second with the sound could pass before it is expected.
    await page.evaluate(() => visit.pause());
    for (const [second, sound] of soundsOfDay) {
        await page.evaluate((before) => visit.until(before), second - 1);
        await startedSounds();
        await page.evaluate((now) => visit.until(now), second);
        expect(await startedSounds(), `${second}`).toContain(sound);
    }
    await page.evaluate(emptyTill);
    expect(await startedSounds()).toContain('money');

    const { goschool, button, incometips, money, ...bells } = loudness;
    for (const [name, value] of Object.entries({ button, incometips, money })) {
        expect(value / goschool, name).toBeGreaterThan(0.5);
        expect(value / goschool, name).toBeLessThan(0.9);
    }
    for (const [name, value] of Object.entries(bells)) expect(value / goschool, name).toBeCloseTo(1, 0);
    expect(errors).toEqual([]);
    await close();
});
