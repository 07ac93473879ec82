import type { ResMgr } from 'engine/cache/res_mgr';
import { pageRuler } from './gl/page_ruler';
import { Painter, type View } from './gl/painter';
import { Textures } from './gl/textures';
import { Atlas } from './shared/atlas';
import { Classes } from './shared/classes';
import { Fonts, type Ruler, roughRuler } from './shared/fonts';
import { PictureStore, type Request, type Retry, type Uploader } from './shared/picture_store';
import { Surface } from './shared/surface';

export type Host = {
    /** Creates a canvas for measuring or drawing glyphs. */
    canvas(): HTMLCanvasElement;
    cache: ResMgr;
    /** Returns the numeric key of a picture in the cache. */
    keyOf(source: string): number;
    retry: Retry;
    report(source: string, reason: unknown): void;
    /** Registers a callback for when the page has loaded more fonts. */
    onFonts(arrived: () => void): void;
    /** Resets the state of the WebGL context for other renderers. */
    restore(): void;
};

const ATLAS_PAGE_SIZE = 2048;
/** Replaces the GPU where there is no WebGL context. */
export const headlessUploader: Uploader = { upload: () => ({}), blank: () => ({}), release: () => undefined };

/** Resources shared by all surfaces of a WebGL context. Without a context, everything works except drawing. */
export class Engine {
    readonly ruler: Ruler;
    readonly atlas: Atlas;
    readonly pictures: PictureStore;
    readonly uploader: Uploader;
    readonly painter: Painter | null = null;
    /** Loads pictures. Set when the first document is opened. */
    request: Request | null = null;
    readonly fonts = new Set<Fonts>();

    constructor(gl: WebGLRenderingContext | null, host: Host) {
        this.ruler = gl ? pageRuler(host.canvas()) : roughRuler;
        this.atlas = new Atlas(ATLAS_PAGE_SIZE);
        this.uploader = gl ? new Textures(gl, host.restore) : headlessUploader;
        const request: Request = (source, done, fail) => this.request?.(source, done, fail);
        const { cache, keyOf, retry, report } = host;
        this.pictures = new PictureStore(cache, keyOf, this.uploader, request, retry, report);
        if (gl) this.painter = new Painter(gl, this.atlas, host.canvas(), host.restore);
        host.onFonts(() => {
            this.atlas.clear();
            for (const fonts of this.fonts) fonts.clearFaces();
        });
    }
}

/** A surface and the viewport in which it is drawn. */
export class Screen {
    readonly surface: Surface;
    readonly view: View = {
        port: { x: 0, y: 0, width: 0, height: 0 },
        scissor: { x: 0, y: 0, width: 0, height: 0 },
        turned: false,
        clear: null,
        frame: null,
    };
    private drawn = false;

    constructor(
        readonly engine: Engine,
        width: number,
        height: number,
        readonly classes: Classes = new Classes(),
        readonly fonts: Fonts = new Fonts(engine.ruler),
    ) {
        engine.fonts.add(fonts);
        this.surface = new Surface(width, height, fonts, classes, engine.pictures, engine.atlas);
    }

    /** Truncates to whole pixels, as canvases and textures do. */
    setPort(x: number, y: number, width: number, height: number) {
        const port = { x: Math.trunc(x), y: Math.trunc(y), width: Math.trunc(width), height: Math.trunc(height) };
        this.change({ port });
        this.surface.show(port.x, port.y, port.width, port.height, this.view.turned);
        this.engine.painter?.prepare(this.surface.display.width / this.surface.width);
    }

    setScissor(x: number, y: number, width: number, height: number) {
        this.view.scissor = {
            x: Math.trunc(x),
            y: Math.trunc(y),
            width: Math.trunc(width),
            height: Math.trunc(height),
        };
        this.drawn = false;
    }

    change(part: Partial<View>) {
        Object.assign(this.view, part);
        this.drawn = false;
    }

    /**
     * Forces a redraw if the surface is drawn on the screen, where other renderers have drawn over it. In a framebuffer
     * of its own, the last frame is still complete.
     */
    invalidate() {
        if (!this.view.frame) this.drawn = false;
    }

    /** Draws a frame. Returns false if that wasn't necessary, because the last frame is still valid. */
    render(): boolean {
        const changed = this.surface.update();
        if (!changed && this.drawn) return false;
        this.engine.painter?.draw(this.surface, this.view);
        this.drawn = true;
        return true;
    }
}
