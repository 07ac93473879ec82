import type { Document } from 'zu_gui/engine/document';
import { Composer } from 'zu_utils/render/compose';
import type { GL } from 'zu_utils/render/gl_state';

/** Makes a document render into its own texture. `draw` draws this texture over the current content of the canvas. */
export class Overlay {
    private composer?: Composer;

    constructor(
        private readonly document: Document,
        private readonly gl: GL,
        private readonly onResize = () => {},
    ) {}

    /** Adapts the texture to the size of the canvas, which changes with the window. */
    fit = () => {
        const { viewPortWidth, viewPortHeight, isRotate } = this.document;
        const size = [viewPortWidth, viewPortHeight].map(Math.round);
        const [width, height] = isRotate ? size.reverse() : size;
        if (this.composer?.width === width && this.composer.height === height) return;
        if (this.composer) this.onResize();
        this.composer?.destroy();
        this.composer = new Composer(this.gl, width, height);
        const target = this.composer.createRenderTarget(width, height);
        this.document.bindRenderTarget(target.fbo);
        this.composer.add(target);
    };

    draw = () => this.composer?.render();
}
