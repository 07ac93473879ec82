import { describe, expect, test } from 'vitest';
import { MUSICPATH } from '../../src/app_b/scene/manage/music_manage';
import { loops, sounds } from './all';
import { loudnessOf, type Wave } from './kit';

const steps = (wave: Wave) => wave.map((value, i) => Math.abs(value - wave[(i + wave.length - 1) % wave.length]));
const peakOf = (wave: Wave) => wave.reduce((largest, value) => Math.max(largest, Math.abs(value)), 0);

test('there is a sound for every file name that the game uses', () => {
    const named = Object.values(MUSICPATH).map((path) => /([^/]+)\.mp3$/.exec(path)?.[1]);
    expect(Object.keys(sounds).sort()).toEqual(named.sort());
});

describe.each(Object.entries(sounds))('%s', (name, perform) => {
    const wave = perform();

    test('is neither distorted nor louder or quieter than the others', () => {
        expect(peakOf(wave)).toBeLessThan(0.95);
        expect(loudnessOf(wave)).toBeGreaterThan(0.07);
        expect(loudnessOf(wave)).toBeLessThan(0.13);
        expect(Math.abs(wave.reduce((sum, value) => sum + value, 0) / wave.length)).toBeLessThan(0.002);
    });

    test('begins and ends without a click', () => {
        if (!loops.includes(name))
            expect(Math.max(Math.abs(wave[0]), Math.abs(wave[wave.length - 1]))).toBeLessThan(0.001);
        // A loop must continue at its start as smoothly as anywhere else.
        const all = steps(wave);
        expect(all[0]).toBeLessThan(peakOf(all.subarray(1)) / 2 + 0.001);
    });
});
