import { palette } from './palette';
import { gradient } from './svg';

/** An image, drawn as SVG. */
export interface Picture {
    width: number;
    height: number;
    /** SVG elements, without the outer `<svg>`. */
    svg: string;
    /** Top, right, bottom and left border of a nine-slice image, which keep their size when it is stretched. */
    slices?: [number, number, number, number];
}

export interface FrameAnimation {
    frames: Picture[];
    /** Duration of all frames together, in milliseconds. */
    duration: number;
}

export interface StickerLook {
    /** Width and height in pixels. */
    size?: number;
    rim?: number;
    /** Distance between the box and the drawing, if the box is 256 wide. */
    pad?: number;
    /** Offset of the drop shadow, if the box is 256 high. */
    drop?: number;
    /** Whether the image is drawn in light grey, for example for a facility that isn't built yet. */
    isGrey?: boolean;
}

const whole = (size: number) =>
    `x="0" y="0" width="${size}" height="${size}" filterUnits="userSpaceOnUse" color-interpolation-filters="sRGB"`;

/** Returns an SVG filter that adds a cream rim and a drop shadow. */
export function rimFilter(rim: number, drop: number, size = 256): string {
    const blur = rim / 1.35;
    const slope = blur * 3.2;
    return `<filter id="rim" ${whole(size)}><feGaussianBlur in="SourceAlpha" stdDeviation="${blur}"/>
<feComponentTransfer result="o"><feFuncA type="linear" slope="${slope}" intercept="${-slope * 0.1}"/></feComponentTransfer>
<feFlood flood-color="${palette.rim}"/><feComposite in2="o" operator="in" result="rim"/>
<feOffset in="o" dy="${drop}" result="d"/><feFlood flood-color="#7A4A22" flood-opacity=".42"/>
<feComposite in2="d" operator="in" result="shade"/>
<feMerge>${drop ? '<feMergeNode in="shade"/>' : ''}<feMergeNode in="rim"/><feMergeNode in="SourceGraphic"/></feMerge></filter>`;
}

const lighten = (share: number) => `<feFunc${'RGB'[share]} type="linear" slope=".55" intercept=".${34 - share}"/>`;
export const greyFilter = `<filter id="grey" color-interpolation-filters="sRGB"><feColorMatrix type="saturate" values="0"/>
<feComponentTransfer>${[0, 1, 2].map(lighten).join('')}</feComponentTransfer></filter>`;

/** Turns a drawing of 256 by 256 into a sticker, with a rim and a drop shadow unless `rim` is 0. */
export function sticker(drawing: string, look: StickerLook = {}): Picture {
    const { size = 148, rim = 9, pad = 16, drop = 5, isGrey } = look;
    const scale = (256 - 2 * pad) / 256;
    const inner = `<g transform="translate(${pad} ${pad}) scale(${scale})">${drawing}</g>`;
    const toned = isGrey ? `${greyFilter}<g filter="url(#grey)">${inner}</g>` : inner;
    const framed = rim ? `${rimFilter(rim, drop)}<g filter="url(#rim)">${toned}</g>` : toned;
    return {
        width: size,
        height: size,
        svg: `<svg width="${size}" height="${size}" viewBox="0 0 256 256">${framed}</svg>`,
    };
}

export const film = (duration: number, count: number, draw: (share: number) => Picture): FrameAnimation => ({
    duration,
    frames: Array.from({ length: count }, (_, i) => draw(i / count)),
});

/** An image in which one SVG unit is one pixel. */
export const drawing = (width: number, height: number, ...parts: string[]): Picture => ({
    width,
    height,
    svg: parts.join(''),
});

export const paperFade = (id: string) => gradient(id, palette.paper, palette['paper-end']);
