/*
 * Checks how the game is fitted to a screen, and which image zoom and texture format are chosen. A
 * table of screens goes through `getAdaptiveResult`, which derives the layout, visible and drawn
 * sizes from one clamped aspect ratio. The functions keep no state, so the tests don't depend on
 * their order.
 */
import { describe, expect, it } from 'vitest';
import { getAdaptiveResult, selectCompressTexFormat, selectImgZoom } from './screen_adapter';

const design = { width: 1024, height: 1920 };
const phone = { width: 375, height: 812 };

describe('the fit to the screen', () => {
    it.each([
        { name: 'a long phone', screen: phone, ratio: 3, extend: 100, gpu: 1, layout: [1024, 2217], style: phone },
        { name: 'a weak one', screen: phone, ratio: 3, extend: 100, gpu: 0.7, layout: [1024, 2217], style: phone },
        {
            name: 'no room beside the design',
            ...{ screen: phone, ratio: 3, extend: 0, gpu: 1, layout: [1024, 1920], style: { width: 375, height: 703 } },
        },
        {
            name: 'a short phone',
            ...{ screen: { width: 360, height: 640 }, ratio: 2, extend: 100, gpu: 1, layout: [1080, 1920] },
            style: { width: 360, height: 640 },
        },
    ])('$name', ({ screen, ratio, extend, gpu, layout, style }) => {
        // With `extend` 100 the phone's own ratio holds, so the layout height is floor(1024 * 812
        // / 375) = 2217. With 0 the ratio is clamped to the design's, and 375 * 1920 / 1024 is cut
        // to 703.
        const fit = getAdaptiveResult(ratio, design, screen, extend, gpu);
        expect([fit.layoutSize.width, fit.layoutSize.height]).toEqual(layout);
        expect(fit.styleSize).toEqual(style);
        expect(fit.renderSize.width).toBeCloseTo(style.width * ratio * gpu);
        expect(fit.styleTop).toBe((screen.height - style.height) / 2);
        expect(fit.styleBottom).toBe(fit.styleTop);
    });

    it('throws for a screen without size', () => {
        expect(() => getAdaptiveResult(1, design, { width: 0, height: 5 })).toThrow('width or height is not exist');
    });

    it('selects the closest image zoom, or the larger of two equally close ones', () => {
        const zoom = (width: number, ...options: number[]) =>
            selectImgZoom({ width: 1000, height: 1 }, { width, height: 1 }, options);
        // The targets are 1.1, 0.768, 0.75 and 0.3. 0.768 is 0.168 away from 0.6 but 0.232 from 1.
        // The last call passes an empty list, which doesn't trigger the default, and gets the
        // initial 1.
        expect([zoom(1100, 1, 0.6), zoom(768, 1, 0.6), zoom(750, 1, 0.5), zoom(300)]).toEqual([1, 0.6, 1, 1]);
    });

    it('selects a texture format that both the device and the game support', () => {
        // The device reports only the prefixed name, which has to match as well.
        const extensions = ['WEBKIT_WEBGL_compressed_texture_s3tc'];
        expect(selectCompressTexFormat(extensions, ['astc', 's3tc'])).toBe('s3tc');
        expect(selectCompressTexFormat(extensions, ['astc'])).toBe('');
        expect(selectCompressTexFormat(extensions)).toBe('');
    });
});
