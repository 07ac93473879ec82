/*
 * Implements a GUI node with a texture that WebGL code can draw into through a framebuffer. A new
 * width or height only marks the canvas, and one call before the next render allocates the
 * texture; reading the texture or the context does this at once. The framebuffer and its depth
 * buffer are created when the context is first read, and are deleted when the document reports
 * that the element is destroyed.
 */
import { nextPowerOfTwo } from 'zu_utils/math/math';
import { ElementTypeList } from './datastruct';
import type { Document, RenderEngine } from './document';
import { ContainerElement } from './element';
import { gui } from './gui_lib';

/** Texture of a canvas: the used part and the whole size. */
export type GlTexture = {
    availWidth: number;
    availHeight: number;
    width: number;
    height: number;
    texture: WebGLTexture | null;
};
/**
 * A framebuffer with the canvas texture as its colour attachment, and the engine whose WebGL
 * context owns it.
 */
export type GlContext = { fbo: WebGLFramebuffer; engine: RenderEngine };

const DEFAULT_SIZE = { width: 300, height: 150 };

/** A "canvas". Other code draws into its texture with WebGL. */
export class CanvasElement extends ContainerElement {
    private requestedSize = { ...DEFAULT_SIZE };
    private record?: GlTexture;
    private context?: GlContext;
    private depth?: WebGLRenderbuffer;
    private needsResize = false;
    private frameCall?: () => void;

    constructor(document: Document) {
        super(document, gui.create_canvas_node(document.uniqueID), ElementTypeList.canvas);
        this.resizeLater();
        document.addNeedDestroyElement(this);
    }

    override setAttribute(name: string, value: unknown) {
        super.setAttribute(name, value);
        if (name !== 'width' && name !== 'height') return;
        // '600px' counts as 600. A text without a leading number gives NaN and '0' gives 0, so
        // both fall back to the default, which is 300 for the width.
        this.requestedSize[name] = Number.parseInt(String(value), 10) || DEFAULT_SIZE[name];
        this.resizeLater();
    }

    /**
     * Returns the requested size even while the allocation is waiting, so it can differ from
     * availWidth until then.
     */
    override get width() {
        return this.requestedSize.width;
    }

    override get height() {
        return this.requestedSize.height;
    }

    get availWidth() {
        return this.record?.availWidth;
    }

    get availHeight() {
        return this.record?.availHeight;
    }

    private resizeLater() {
        // Setting width and then height in the same frame leads to a single allocation.
        if (this.needsResize) return;
        this.needsResize = true;
        this.document.addFramCallBefore(this.resize);
    }

    private resize = () => {
        // The queued call and the texture getter both come here, and the first one does the work.
        // A canvas that is destroyed before its first frame must not be resized any more.
        if (!this.needsResize || this.isDestroy) return;
        this.needsResize = false;
        const { width: availWidth, height: availHeight } = this.requestedSize;
        // The sides of the texture are powers of two, of which the canvas uses a part: 300 x 150
        // needs a texture of 512 x 256.
        const width = nextPowerOfTwo(availWidth);
        const height = nextPowerOfTwo(availHeight);
        const texture = gui.set_canvas_size(
            this.document.uniqueID,
            this.uniqueID,
            availWidth,
            availHeight,
            width,
            height,
            availWidth,
            availHeight,
        );
        // The first texture object stays in the record after a resize, because the framebuffer is
        // attached to it.
        this.record = { availWidth, availHeight, width, height, texture: this.record?.texture ?? texture };
        this.fitDepth();
    };

    /** Gives the depth buffer the size of the texture: all attachments of a framebuffer must have the same size. */
    private fitDepth() {
        const { gl } = this.document.renderEngine;
        // There is nothing to fit without WebGL, or as long as the context hasn't been created.
        if (!gl || !this.depth || !this.record) return;
        gl.bindRenderbuffer(gl.RENDERBUFFER, this.depth);
        gl.renderbufferStorage(gl.RENDERBUFFER, gl.DEPTH_COMPONENT16, this.record.width, this.record.height);
        gl.bindRenderbuffer(gl.RENDERBUFFER, null);
    }

    get texture(): GlTexture {
        // The constructor has marked the canvas for a resize, so a record exists after this call
        // unless the canvas was destroyed before.
        this.resize();
        return this.record!;
    }

    get glContext(): GlContext {
        this.context ??= this.createContext();
        return this.context;
    }

    private createContext(): GlContext {
        // Must come first: reading the texture runs a waiting resize, and fitDepth below needs the
        // size that it records.
        const { texture } = this.texture;
        const engine = this.document.renderEngine;
        const gl = engine.gl!;
        const fbo = gl.createFramebuffer()!;
        const depth = gl.createRenderbuffer()!;
        this.depth = depth;
        this.fitDepth();
        gl.bindFramebuffer(gl.FRAMEBUFFER, fbo);
        gl.framebufferTexture2D(gl.FRAMEBUFFER, gl.COLOR_ATTACHMENT0, gl.TEXTURE_2D, texture, 0);
        gl.framebufferRenderbuffer(gl.FRAMEBUFFER, gl.DEPTH_ATTACHMENT, gl.RENDERBUFFER, depth);
        gl.bindFramebuffer(gl.FRAMEBUFFER, null);
        return { fbo, engine };
    }

    /** Calls `draw` before each render until it returns false. */
    requestAnimationFram(draw?: () => boolean) {
        if (!draw) {
            console.log('暂时不支持取消render');
            return;
        }
        // A new callback replaces one that is still waiting.
        if (this.frameCall) this.document.removeFramCallBefore(this.frameCall);
        const call = () => {
            // The first false ends the chain: the GUI engine gets no update, and the call isn't
            // queued again.
            if (!draw()) return;
            gui.update_canvas(this.document.uniqueID, this.uniqueID);
            // A call that is added during a run waits for the next frame, so this doesn't loop
            // within one frame.
            this.document.addFramCallBefore(call);
        };
        this.frameCall = call;
        this.document.addFramCallBefore(call);
    }

    override notifyDestroy() {
        if (!this.isDestroy) {
            // The element was only removed from the tree. It can be attached again, or destroyed later.
            this.document.addNeedDestroyElement(this);
            return;
        }
        const { gl } = this.document.renderEngine;
        if (this.context) gl?.deleteFramebuffer(this.context.fbo);
        if (this.depth) gl?.deleteRenderbuffer(this.depth);
        // Otherwise, draw would go on running for a canvas that is gone.
        if (this.frameCall) this.document.removeFramCallBefore(this.frameCall);
    }
}
