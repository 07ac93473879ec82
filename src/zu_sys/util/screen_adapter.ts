import type { SystemInfo } from '../native/base/system_info';
import { Env } from './env';
import * as Log from './log';

export interface Size {
    width: number;
    height: number;
}

/** Distances from the four edges of the screen, in CSS pixels. */
export interface Margins {
    top: number;
    left: number;
    bottom: number;
    right: number;
}

/** Position and size of the game on the screen. */
export interface AdaptiveResult {
    isRotate: boolean;
    /** Size in drawn pixels. Smaller than the screen's on a weak device. */
    renderSize: Size;
    /** Size of the visible area in CSS pixels. */
    styleSize: Size;
    /** Size in which the screens are laid out. */
    layoutSize: Size;
    styleLeft: number;
    styleTop: number;
    styleRight: number;
    styleBottom: number;
}

const name = 'zu_sys/util/screen_adapter';
const noMargins: Margins = { top: 0, left: 0, bottom: 0, right: 0 };

const ratioOf = ({ width, height }: Size) => width / height;

/**
 * Returns the aspect ratio of the visible area: that of `available`, within the limits that `maxExtend` sets around the
 * design's.
 */
export const calcShowRatio = (design: Size, available: Size, maxExtend: number) => {
    if (!design.width || !design.height || !available.width || !available.height) {
        throw new Error('width or height is not exist in design or screen');
    }
    const wanted = ratioOf(design);
    const ratio = ratioOf(available);
    return Math.min(Math.max(ratio, wanted / (1 + maxExtend)), wanted * (1 + maxExtend));
};

/** Returns the design size, with its width or height extended so that its aspect ratio is `ratio`. */
export const calcLayoutSize = (design: Size, ratio: number): Size => {
    const wanted = ratioOf(design);
    if (ratio === wanted) return { ...design };
    if (ratio > wanted) return { width: Math.floor(design.height * ratio), height: design.height };
    return { width: design.width, height: Math.floor(design.width / ratio) };
};

/** Returns the largest area of this ratio that fits. */
export const calcRenderSize = ({ width, height }: Size, ratio: number): Size => {
    if (ratio > width / height) return { width, height: Math.floor(width / ratio) };
    if (ratio < width / height) return { width: Math.floor(height * ratio), height };
    return { width, height };
};

export const calcIsRotate = (a: Size, b: Size) => a.width > a.height !== b.width > b.height;

export const getAdaptiveResult = (
    pixelRatio: number,
    design: Size,
    screen: Size,
    maxExtend = 0,
    gpuFactor = 1,
    margins = noMargins,
    _rotateFit = true,
): AdaptiveResult => {
    const available = {
        width: screen.width - margins.left - margins.right,
        height: screen.height - margins.top - margins.bottom,
    };
    const ratio = calcShowRatio(design, available, maxExtend);
    const styleSize = calcRenderSize(available, ratio);
    const drawn = gpuFactor < 0 || gpuFactor > 1 ? 1 : gpuFactor;
    // Multiplies by the pixel ratio first, so that a whole number of pixels stays whole.
    const pixels = (length: number) => length * pixelRatio * drawn;
    const styleLeft = margins.left + (available.width - styleSize.width) / 2;
    const styleTop = margins.top + (available.height - styleSize.height) / 2;
    return {
        isRotate: false,
        renderSize: { width: pixels(styleSize.width), height: pixels(styleSize.height) },
        styleSize,
        layoutSize: calcLayoutSize(design, ratio),
        styleLeft,
        styleTop,
        styleRight: screen.width - (styleLeft + styleSize.width),
        styleBottom: screen.height - (styleTop + styleSize.height),
    };
};

/**
 * Returns the zoom of the images that is closest to the drawn size. Of two that are equally close, returns the larger
 * one.
 */
export const selectImgZoom = (layout: Size, render: Size, options = [1]) => {
    const target = render.width / layout.width;
    return options
        .filter((option) => option <= 1)
        .reduce((best, option) => {
            const closer = Math.abs(best - target) - Math.abs(option - target);
            return closer > 0 || (closer === 0 && option > best) ? option : best;
        }, 1);
};

const textureFormats = ['astc', 's3tc'];

export const selectCompressTexFormat = (extensions: string[], formats?: string[]) =>
    textureFormats.find(
        (format) =>
            formats?.includes(format) &&
            ['WEBGL', 'WEBKIT_WEBGL'].some((maker) => extensions.includes(`${maker}_compressed_texture_${format}`)),
    ) ?? '';

/** Returns the margins. Those that are -1 or missing in the settings exclude the device's notches and bars. */
const marginsOn = ({ safeArea, screenWidth, screenHeight }: SystemInfo, wanted?: Margins): Margins => {
    if (!safeArea) return wanted ?? { ...noMargins };
    const free: Margins = {
        top: safeArea.top,
        bottom: screenHeight - safeArea.height - safeArea.top,
        left: safeArea.left,
        right: screenWidth - safeArea.width - safeArea.left,
    };
    const margins = wanted ?? { top: -1, left: -1, bottom: -1, right: -1 };
    for (const side of ['top', 'bottom', 'left', 'right'] as const) {
        if (margins[side] === -1 || margins[side] == null) margins[side] = free[side];
    }
    return margins;
};

const evenOut = (margins: Margins, { safeArea, screenWidth, screenHeight }: SystemInfo): Margins => {
    const even = { ...margins };
    if (screenWidth > screenHeight) {
        even.left = even.right = Math.max(margins.left, margins.right);
        even.top = even.bottom = Math.max(margins.top, margins.bottom);
    }
    // A device in portrait orientation may still report the safe area of landscape.
    if (!safeArea || Math.abs(safeArea.right - screenWidth) <= 1) return even;
    return { left: even.top, right: even.top, top: even.left, bottom: even.left };
};

/** Fits the game to the screen and chooses the size of its images. */
export const adaptive = () => {
    const info = Env.get<SystemInfo>('system_info');
    const margins = evenOut(marginsOn(info, Env.get('show_rect')), info);
    const result = getAdaptiveResult(
        info.pixelRatio,
        Env.get('design_size'),
        { width: info.screenWidth, height: info.screenHeight },
        Env.get('max_extend'),
        Env.get('gpu_performance_impl'),
        margins,
        Env.get('rotate_fit'),
    );
    if (Log.cc.info(name)) Log.log('show_rect', margins);
    if (Log.cc.info(name)) Log.log('adaptiveResult', JSON.stringify(result));
    Env.set('adaptiveResult', result);
    Env.set('imgZoom', selectImgZoom(result.layoutSize, result.renderSize, Env.get('img_zoom_options')));
};
