import { Constants } from '@babylonjs/core/Engines/constants';
import type { Engine } from '@babylonjs/core/Engines/engine';
import type { WebGLRenderTargetWrapper } from '@babylonjs/core/Engines/WebGL/webGLRenderTargetWrapper';
import { BaseTexture } from '@babylonjs/core/Materials/Textures/baseTexture';
import type { Scene } from '@babylonjs/core/scene';
import { Document } from 'zu_gui/engine/document';
import { VNode } from 'zu_gui/widget/node';
import { Painter, removeWidget } from 'zu_gui/widget/painter';
import { getRealNode } from 'zu_gui/widget/real_node';
import { factory, type Widget } from 'zu_gui/widget/widget';
import { getGlobal } from 'zu_utils/util/frame_mgr';
import { type Rect, Shelves } from './shelves';

export const ATLAS_SIZE = 2048;

/**
 * A GUI document that is drawn into a texture whenever one of its widgets has changed. Each widget has its own
 * rectangle in the texture.
 */
export class WidgetAtlas {
    readonly widgets = new Set<Widget>();
    private readonly document: Document;
    private readonly painter: Painter;
    private readonly body: VNode;
    private readonly target: WebGLRenderTargetWrapper;
    private readonly shelves = new Shelves(ATLAS_SIZE);

    constructor(engine: Engine, setDefaultFont: (document: Document) => void, root?: Document) {
        this.target = engine.createRenderTargetTexture(ATLAS_SIZE, {
            generateMipMaps: false,
            generateDepthBuffer: false,
            samplingMode: Constants.TEXTURE_BILINEAR_SAMPLINGMODE,
        }) as WebGLRenderTargetWrapper;
        const sheets = root && { class_sheet: root.getClassSheet(), font_sheet: root.getFontSheet() };
        this.document = new Document(ATLAS_SIZE, ATLAS_SIZE, root?.renderEngine ?? engine._gl, sheets);
        this.document.bindRenderTarget(this.target._framebuffer);
        setDefaultFont(this.document);
        this.painter = new Painter(this.document);
        this.body = new VNode(undefined, null, 0);
        this.body.realNode = this.document.body;
        // Draws the atlas before the scenes that show it.
        getGlobal().setPermanentBefore(this.document.render);
    }

    /** The atlas as a texture of a scene. */
    textureFor(scene: Scene): BaseTexture {
        const texture = new BaseTexture(scene, this.target.texture);
        texture.hasAlpha = true;
        texture.wrapU = Constants.TEXTURE_CLAMP_ADDRESSMODE;
        texture.wrapV = Constants.TEXTURE_CLAMP_ADDRESSMODE;
        return texture;
    }

    /** Creates a widget that has no rectangle yet. Returns undefined if no widget has this name. */
    add(name: string, props: object): Widget | undefined {
        const widget = factory(name, this.painter);
        if (!widget) return undefined;
        widget.parentNode = this.body;
        widget.setProps(props);
        widget.create();
        widget.paint();
        this.widgets.add(widget);
        return widget;
    }

    /** Moves a widget to a free rectangle. Returns undefined if the atlas is full. */
    place(widget: Widget, width: number, height: number): Rect | undefined {
        const rect = this.shelves.take(width, height);
        const element = getRealNode(widget.tree);
        if (!rect || !element) return rect;
        const place = { position: 'absolute', left: `${rect.x}px`, top: `${rect.y}px` };
        for (const [style, value] of Object.entries(place)) this.document.applyStyle(element.style, style, value);
        return rect;
    }

    remove(widget: Widget, rect?: Rect): void {
        const element = getRealNode(widget.tree);
        this.widgets.delete(widget);
        removeWidget(widget);
        element?.remove();
        if (rect) this.shelves.giveBack(rect);
    }
}
