import { CombineImageMgr, type ImageDecs } from 'zu_gui/combine_image/combine';
import { preLoadImage } from 'zu_gui/res/res_mgr';
import { retry } from 'zu_sys/net/retry';
import { reportFailure } from 'zu_utils/util/failure';
import { getAtomnumber } from 'zu_utils/wasm/atom';
import type { Element } from './element';
import { LengthUnitType } from './enum';
import type { Style } from './style';
import { sendClip, sendSlice } from './style_setters';
import type { IClip } from './tools';

const MODULE = 'zu_gui/engine/style';
const { Pixel, Percent } = LengthUnitType;

/** Returns the image's rectangle in its sheet. */
const rectangleOf = ({ left, top, srcWidth, srcHeight }: ImageDecs): IClip => [
    top,
    left + srcWidth,
    top + srcHeight,
    left,
    Pixel,
];

/** Converts pixels to fractions of an image of this size. Fractions stay as they are. */
const shareOf = ([top, right, bottom, left, unit]: IClip, width: number, height: number): IClip =>
    unit === Pixel
        ? [top / height, right / width, bottom / height, left / width, Percent]
        : [top, right, bottom, left, unit];

/**
 * Images in documents without `isNew`. They are looked up in the atlas layouts, and clips and slices may be in pixels.
 * An image without a layout counts as a sheet of its own, whose size is known once it is loaded.
 */
export class AtlasStyle {
    private source = '';
    private borderSource = '';

    constructor(
        private readonly style: Style,
        private readonly element: Element,
    ) {}

    setSource(source: string) {
        this.source = source;
        this.style._imageDecs = undefined;
        const isShown = () => this.source === source;
        this.show('set_src', source, isShown, (image) => this.setImage(image));
    }

    setImage(image: ImageDecs) {
        this.style._imageDecs = image;
        if (!this.setCell()) this.style.imageClip = rectangleOf(image);
    }

    setBorderSource(source: string) {
        const { style } = this;
        this.borderSource = source;
        style._borderImageDecs = undefined;
        const isShown = () => this.borderSource === source;
        this.show('set_border_image', source, isShown, (image) => {
            style._borderImageDecs = image;
            style.borderImageClip = rectangleOf(image);
            this.sendSlice();
        });
    }

    /** Passes the sheet to the GUI engine. Calls `found` when the image's position is known and still needed. */
    private show(
        command: 'set_src' | 'set_border_image',
        source: string,
        isShown: () => boolean,
        found: (image: ImageDecs) => void,
    ) {
        const known = CombineImageMgr.getImageDecs(source);
        this.style.send(command, getAtomnumber(known?.url ?? source));
        if (known) return found(known);
        const isWanted = () => !this.element.isDestroy && isShown();
        const look = () => preLoadImage(source, (image) => isWanted() && found(image));
        // Ignores the rejection: `retry` only rejects when the image isn't needed any more.
        retry(look, isWanted, (error) => reportFailure(MODULE, error)).catch(() => {});
    }

    /** Shows the cell that the element's attributes select. Returns false without a selected cell or a known image. */
    setCell(): boolean {
        const { cellId, cellWidth, cellHeight } = this.element.attributes;
        const { _imageDecs: image } = this.style;
        if (!image || cellId === undefined || !cellWidth || !cellHeight) return false;
        const columns = Math.max(1, Math.floor(image.srcWidth / cellWidth));
        const x = image.left + (cellId % columns) * cellWidth;
        const y = image.top + Math.floor(cellId / columns) * cellHeight;
        this.style.imageClip = [y, x + cellWidth, y + cellHeight, x, Pixel];
        return true;
    }

    sendClip() {
        const { style } = this;
        const { _imageClip: clip, _imageDecs: image } = style;
        if (clip && image) sendClip(style, 'set_image_clip', shareOf(clip, image.width, image.height));
    }

    sendBorderClip() {
        const { style } = this;
        const { _borderImageClip: clip, _borderImageDecs: image } = style;
        if (clip && image) sendClip(style, 'set_border_image_clip', shareOf(clip, image.width, image.height));
    }

    sendSlice() {
        const { style } = this;
        const { _borderImageSlice: slice, _borderImageDecs: image } = style;
        if (!slice || !image) return;
        const [top, right, bottom, left, fill, unit] = slice;
        const edges = shareOf([top, right, bottom, left, unit], image.srcWidth, image.srcHeight);
        sendSlice(style, [edges[0], edges[1], edges[2], edges[3], fill, Percent]);
    }
}
