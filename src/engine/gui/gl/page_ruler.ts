/*
 * Measures text through a 2D canvas context shared by the closures, whose current font carries
 * over from one call to the next.
 */
import type { Ruler } from '../shared/fonts';

/** Measures with a 2D canvas, as the glyphs are drawn with one. */
export function pageRuler(canvas: HTMLCanvasElement): Ruler {
    const context = canvas.getContext('2d')!;
    context.textBaseline = 'alphabetic';
    const measure = (font: string, text: string) => {
        // Setting a font makes the browser parse it, so this is skipped while the same one is in
        // use.
        if (context.font !== font) context.font = font;
        return context.measureText(text);
    };
    return {
        outline(font, char) {
            const box = measure(font, char);
            return {
                left: box.actualBoundingBoxLeft,
                up: box.actualBoundingBoxAscent,
                right: box.actualBoundingBoxRight,
                down: box.actualBoundingBoxDescent,
                advance: box.width,
            };
        },
        fontMetrics(font) {
            const box = measure(font, '校');
            return { ascent: box.fontBoundingBoxAscent, descent: box.fontBoundingBoxDescent };
        },
    };
}
