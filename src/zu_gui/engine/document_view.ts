/** Position of a document on the screen, and sheets that it shares with another document. */
export type DocumentOptions = {
    offsetX?: number;
    offsetY?: number;
    top?: number;
    bottom?: number;
    left?: number;
    right?: number;
    isRotate?: boolean;
    viewPortWidth?: number;
    viewPortHeight?: number;
    styleWidth?: number;
    styleHeight?: number;
    /**
     * `initSize` reads the pixel ratio under this spelling and stores it as `pixelRatio`; 1 is
     * used if it is omitted.
     */
    pixilRato?: number;
    class_sheet?: number;
    font_sheet?: number;
};

type Point = [x: number, y: number];

/** Size and position of a document in layout units, CSS pixels and render pixels. */
export class DocumentView {
    width = 0;
    height = 0;
    offsetX = 0;
    offsetY = 0;
    top = 0;
    bottom = 0;
    left = 0;
    right = 0;
    isRotate = false;
    viewPortWidth = 0;
    viewPortHeight = 0;
    styleWidth = 0;
    styleHeight = 0;
    pixelRatio = 1;
    /** CSS pixels per layout unit. */
    scaleX = 1;
    scaleY = 1;
    /** Render pixels per layout unit. */
    scale = 1;
    viewPort = { x: 0, y: 0, width: 0, height: 0 };

    /**
     * Replaces the whole geometry: an omitted option falls back to its default, not to the value
     * from an earlier call. With a width of 1000 and a `styleWidth` of 500, `scaleX` is 0.5, so
     * layout x 200 lies at CSS pixel 100. `width` and `height` must not be 0, because they are
     * divisors.
     */
    initSize(width: number, height: number, options: DocumentOptions) {
        const {
            offsetX = 0,
            offsetY = 0,
            top = 0,
            bottom = 0,
            left = 0,
            right = 0,
            isRotate = false,
            viewPortWidth = width,
            viewPortHeight = height,
            styleWidth = width,
            styleHeight = height,
            pixilRato: pixelRatio = 1,
        } = options;
        Object.assign(this, { width, height, offsetX, offsetY, top, bottom, left, right, isRotate, pixelRatio });
        Object.assign(this, { viewPortWidth, viewPortHeight, styleWidth, styleHeight });
        this.scaleX = styleWidth / width;
        this.scaleY = styleHeight / height;
        this.scale = viewPortWidth / width;
        this.viewPort = {
            x: offsetX * pixelRatio,
            y: bottom * pixelRatio,
            width: viewPortWidth,
            height: viewPortHeight,
        };
    }

    /** Converts layout units to CSS pixels. */
    toScreenPoint(x: number, y: number): Point {
        // Scales first and rotates afterwards, since `styleHeight` is in CSS pixels. With
        // `isRotate`, scales of 1 and a `styleHeight` of 400, the point (10, 20) becomes (380, 10)
        // before the offsets are added.
        const left = x * this.scaleX;
        const top = y * this.scaleY;
        const [px, py] = this.isRotate ? [this.styleHeight - top, left] : [left, top];
        return [px + this.offsetX, py + this.offsetY];
    }

    fromScreenPoint(x: number, y: number): Point {
        return this.fromClientPoint(x - this.offsetX, y - this.offsetY);
    }

    /**
     * Undoes the rotation before dividing by the scales, the reverse order of `toScreenPoint`:
     * (380, 10) from the example there gives (10, 20) again. The offsets must already be
     * subtracted.
     */
    fromClientPoint(x: number, y: number): Point {
        const [left, top] = this.isRotate ? [y, this.styleHeight - x] : [x, y];
        return [left / this.scaleX, top / this.scaleY];
    }
}
