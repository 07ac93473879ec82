/*
 * Keeps the table of atoms and offers the browser functions that draw and measure single glyphs,
 * load images and decide on vertex arrays. Fonts and images can be named by atom number, which is
 * looked up in the shared table. Drawing relies on state left in the context: prepare the
 * background first, then set the font, then draw.
 */
import { ZUSYS } from 'zu_sys/index';
import { reportFailure } from 'zu_utils/util/failure';

const MODULE = 'zu_utils/wasm/snippets/gui_engine/js/utils';

/** Atoms: texts and the numbers that stand for them. */
export class AtomTable {
    /**
     * The two maps mirror each other, so entries should be added through `set`, which writes both.
     */
    stringMap = new Map<number, string>();
    numberMap = new Map<string, number>();

    get_string(number: number): string | undefined {
        return this.stringMap.get(number);
    }

    get_number(text: string): number | undefined {
        return this.numberMap.get(text);
    }

    set(number: number, text: string) {
        this.stringMap.set(number, text);
        this.numberMap.set(text, number);
    }
}

export const atomTable = new AtomTable();

// ---- draws and measures glyphs for a compiled GUI engine: red outline, green fill, blue background

type Canvas = Pick<HTMLCanvasElement, 'width' | 'height'>;
type Context = CanvasRenderingContext2D;

export function fillBackGround(canvas: Canvas, context: Context, width: number, height: number) {
    // Setting the size of a canvas resets its context, including font and colours. So this comes
    // before the fill style, and `setFont` has to follow.
    canvas.width = width;
    canvas.height = height;
    context.fillStyle = '#00f';
    context.fillRect(0, 0, width, height);
}

/**
 * Limits: 300 gives 'lighter', 400 'normal', 700 'bold' and 900 'bolder'.
 */
function wordOf(weight: number): string {
    if (weight <= 300) return 'lighter';
    if (weight < 700) return 'normal';
    return weight < 900 ? 'bold' : 'bolder';
}

/** For an unknown atom number, the browser uses its default font. */
const fontOf = (size: number, font: number) => `${size}px ${atomTable.get_string(font)}`;

export function setFont(context: Context, weight: number, size: number, font: number, strokeWidth: number) {
    context.font = `${wordOf(weight)} ${fontOf(size, font)}`;
    context.fillStyle = '#0f0';
    context.textBaseline = 'top';
    // Without an outline, line width and stroke style keep their previous values.
    if (strokeWidth <= 0) return;
    context.lineWidth = strokeWidth;
    context.strokeStyle = '#f00';
}

export function drawChar(context: Context, code: number, x: number, y: number) {
    context.fillText(String.fromCharCode(code), x, y);
}

export function drawCharWithStroke(context: Context, code: number, x: number, y: number) {
    // The outline goes first, so that the fill covers the half of it that lies inside the glyph.
    context.strokeText(String.fromCharCode(code), x, y);
    drawChar(context, code, x, y);
}

/**
 * Replaces the context's font, without a weight. Call `setFont` again before drawing.
 */
export function measureText(context: Context, code: number, size: number, font: number): number {
    context.font = fontOf(size, font);
    return context.measureText(String.fromCharCode(code)).width;
}

type Loaded = (
    alpha: number,
    format: number,
    unused: number,
    source: string | number,
    width: number,
    height: number,
    image: HTMLImageElement,
) => void;

/** Loads an image by its path or atom number. Doesn't call back after an error. */
export function loadImage(source: string | number, callback: Loaded) {
    const path = typeof source === 'number' ? atomTable.get_string(source) : source;
    const image = ZUSYS.createImage();
    // The handlers are set before `src`, because setting that starts the loading. The callback
    // gets `source` as the caller passed it, number or path.
    image.onload = () => callback(path?.endsWith('png') ? 1 : 0, -1, 0, source, image.width, image.height, image);
    image.onerror = () => reportFailure(MODULE, new Error(`no image at ${path ?? source}`));
    image.src = path ?? '';
}

/** Whether to use vertex array objects. */
export const useVao = () => !/ipad|iphone/i.test(globalThis.navigator?.userAgent ?? '');
