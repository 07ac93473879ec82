import type { Document } from 'zu_gui/engine/document';
import { Composer } from 'zu_utils/render/compose';
import type { GL } from 'zu_utils/render/gl_state';

/** A document is drawn into a picture of its own, which lies over all that the canvas shows. */
export class Overlay {
    private composer?: Composer;

    constructor(
        private readonly document: Document,
        private readonly gl: GL,
        private readonly onResize = () => {},
    ) {}

    /** The picture is as large as the canvas, also after the window has changed. */
    fit = () => {
        const { viewPortWidth, viewPortHeight, isRotate } = this.document;
        const size = [viewPortWidth, viewPortHeight].map(Math.round);
        const [width, height] = isRotate ? size.reverse() : size;
        if (this.composer?.width === width && this.composer.height === height) return;
        if (this.composer) this.onResize();
        this.composer?.destroy();
        this.composer = new Composer(this.gl, width, height);
        const picture = this.composer.createRenderTarget(width, height);
        this.document.bindRenderTarget(picture.fbo);
        this.composer.add(picture);
    };

    draw = () => this.composer?.render();
}
