import { nextPowerOfTwo } from 'zu_utils/math/math';

type Drawable = HTMLImageElement | HTMLCanvasElement;

export class ImageTools {
    /**
     * Returns the image itself if its sides are powers of two, otherwise a copy with padding on the right and at the
     * bottom.
     */
    static check(image: Drawable): Drawable {
        const width = nextPowerOfTwo(image.width);
        const height = nextPowerOfTwo(image.height);
        if (width === image.width && height === image.height) return image;
        return ImageTools.imageFillCanvas(image, ImageTools.createCanvas(width, height));
    }

    static createCanvas(width: number, height: number): HTMLCanvasElement {
        const canvas = document.createElement('canvas');
        canvas.width = width;
        canvas.height = height;
        return canvas;
    }

    static imageFillCanvas(image: Drawable, canvas: HTMLCanvasElement): HTMLCanvasElement {
        canvas.getContext('2d')!.drawImage(image, 0, 0);
        return canvas;
    }
}
