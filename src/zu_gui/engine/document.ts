/*
 * Connects a tree of elements with the GUI engine: it creates the document there, sets up
 * projection and viewport, creates and styles elements, hands on input and draws frames. The GUI
 * engine knows elements by node id, and a map leads from the id back to the element. Removing or
 * destroying an element changes the GUI engine at once, but elements that wait to be notified are
 * told at the start of the next render. That render then runs animations, queued calls and scroll
 * checks, draws, and runs the calls meant for afterwards.
 */
import { configureTextures, createGUIResNew, loadTexture } from 'zu_gui/res/res_mgr';
import { now } from 'zu_utils/lang/time';
import { RES_MGR } from 'zu_utils/res/res_mgr';
import { ListenerList } from 'zu_utils/util/event';
import { getAtomnumber } from 'zu_utils/wasm/atom';
import { AnimationControl } from './animation';
import { CanvasElement } from './canvas';
import { DocumentInput } from './document_input';
import { type DocumentOptions, DocumentView } from './document_view';
import type { Element } from './element';
import { ContainerElement, ImageElement, TextElement } from './element';
import type { GuiListener } from './element_events';
import { EventManager } from './event';
import type { GuiEvent, RawEvent } from './event_base';
import { EventLimiter } from './event_limiter';
import { type FrameCall, FrameCalls } from './frame_calls';
import { gui } from './gui_lib';
import { RInputText } from './inputtext';
import { initShaders } from './shader_init';
import { Sheet } from './sheet';
import type { Style } from './style';
import { TextArea } from './textarea';
import { type RGBA, Tools } from './tools';

export type { DocumentOptions } from './document_view';
/**
 * The handle of a GUI engine and its WebGL context, which is null if nothing can be drawn.
 * Documents that are created from the same object share both.
 */
export type RenderEngine = { engine: number; gl: WebGLRenderingContext | null };

const kinds: Record<string, new (document: Document) => Element> = {
    div: ContainerElement,
    span: TextElement,
    img: ImageElement,
    canvas: CanvasElement,
    input: RInputText,
    textarea: TextArea,
};

/** A GUI document: its tree of elements, its position on the screen and its input. */
export class Document extends DocumentView {
    readonly uniqueID: number;
    readonly renderEngine: RenderEngine;

    /** Elements by node id. */
    elementMap: (Element | undefined)[] = [];
    /**
     * Created by the constructor through createBody, as is the notch bar. Both are children of one
     * frame node.
     */
    body!: ContainerElement;
    notchBar!: ContainerElement;
    readonly sheet: Sheet;

    /**
     * Elements whose notifyDestroy is called once they are out of the tree. The call uses up the
     * entry, so an element that may come back has to add itself again.
     */
    destroyNotify: Element[] = [];
    /**
     * Set by each removal, so that frames without one skip the clean-up.
     */
    isRemoveElement = false;
    /** Whether to look up the element under the pointer for moves that were blocked or stopped. */
    debug = false;
    /** Whether to redraw the document in each frame, even without changes. Has no effect with a render target. */
    dirtyDebug = false;
    /** Whether images are passed to the GUI engine by path. Otherwise, elements look them up in the atlas layouts. */
    isNew = true;
    FPSDom?: HTMLElement;

    readonly eventMgr = new EventManager(this);
    readonly eventLimit = new EventLimiter(this);
    readonly upCaps = new ListenerList<GuiEvent>();
    readonly downCaps = new ListenerList<GuiEvent>();
    readonly moveCaps = new ListenerList<GuiEvent>();
    readonly clickCaps = new ListenerList<GuiEvent>();
    readonly longTapCaps = new ListenerList<GuiEvent>();
    readonly dbclickCaps = new ListenerList<GuiEvent>();
    readonly blurCaps = new ListenerList<GuiEvent>();
    readonly focusCaps = new ListenerList<GuiEvent>();
    readonly wheelCaps = new ListenerList<GuiEvent>();

    private readonly input = new DocumentInput(this);
    private scrollEles = new Map<number, Element>();
    /**
     * Each call runs in one frame only. A call that should go on adds itself again.
     */
    private before = new FrameCalls();
    private after = new FrameCalls();

    /** Without a WebGL context, everything works except for drawing. */
    constructor(
        width: number,
        height: number,
        from: WebGLRenderingContext | RenderEngine | null,
        options: DocumentOptions = {},
    ) {
        super();
        const start = now();
        // Comes before setView, which reads the size, scale and viewport.
        this.initSize(width, height, options);
        this.renderEngine = makeEngine(from);
        // The document gets a cloned handle, and renderEngine keeps its own. Without sheets from
        // another document, 0 is passed in their place.
        this.uniqueID = gui.create_gui(
            gui.clone_engine(this.renderEngine.engine),
            width,
            height,
            createGUIResNew,
            options.class_sheet ?? 0,
            options.font_sheet ?? 0,
        );
        this.setClearColor({ r: 0, g: 0, b: 0, a: 0 });
        // Needs uniqueID, because the nodes are attached by the id of the document.
        this.createBody();
        this.setView();
        this.sheet = new Sheet(this);
        console.warn(`createWorld:${now() - start}`);
    }

    private createBody() {
        const make = (styles: Record<string, string>) => {
            const element = new ContainerElement(this);
            for (const [name, text] of Object.entries(styles)) this.applyStyle(element.style, name, text);
            return element;
        };
        const full = { width: '100%', height: '100%', position: 'absolute' };
        const frame = make({ ...full, transformOrigin: '0px 0px' });
        this.notchBar = make({ left: '0px', top: '0px', position: 'absolute' });
        this.body = make(full);
        // Attached in the GUI engine only, so that events don't bubble beyond the body.
        gui.append_child(this.uniqueID, frame.uniqueID, ROOT);
        gui.append_child(this.uniqueID, this.notchBar.uniqueID, frame.uniqueID);
        gui.append_child(this.uniqueID, this.body.uniqueID, frame.uniqueID);
    }

    /**
     * The order matters: setView adds the margins to the viewport size in place, so it has to
     * start from the fresh values of initSize.
     */
    resetSize(width: number, height: number, options: DocumentOptions) {
        this.initSize(width, height, options);
        this.setView();
    }

    /**
     * Passes size, rotation, scale and viewport to the GUI engine. Adds the margins to `viewPortWidth` and
     * `viewPortHeight`.
     */
    setView() {
        const { uniqueID, scale, width, height, viewPort, isRotate, pixelRatio } = this;
        // With a scale of 2, this passes 0.5, 0.5, -1 and 1, while the root node is scaled by 2
        // below. The two factors multiply to 1.
        gui.set_project_transfrom(
            uniqueID,
            1 / scale,
            1 / scale,
            1 - scale,
            scale - 1,
            isRotate ? -90 : 0,
            width,
            height,
        );
        // The pixel ratio turns the margins into the unit of the viewport: margins of 10 and 20
        // with a ratio of 2 add (10 + 20) * 2 = 60.
        const across = (this.left + this.right) * pixelRatio;
        const down = (this.top + this.bottom) * pixelRatio;
        if (isRotate) {
            // A quarter turn swaps the sides. Width and height change places, and the upper and
            // lower margins count towards viewPortWidth instead of viewPortHeight.
            gui.set_view_port(uniqueID, viewPort.x, viewPort.y, viewPort.height, viewPort.width);
            this.viewPortWidth += down;
            this.viewPortHeight += across;
            gui.set_scissor(uniqueID, 0, 0, this.viewPortHeight, this.viewPortWidth);
        } else {
            gui.set_view_port(uniqueID, viewPort.x, viewPort.y, viewPort.width, viewPort.height);
            this.viewPortWidth += across;
            this.viewPortHeight += down;
            // Comes after the addition, so that the scissor rectangle takes in the margins too.
            gui.set_scissor(uniqueID, 0, 0, this.viewPortWidth, this.viewPortHeight);
        }
        // Drops the scale of an earlier call. With a scale of 1, the root node then stays without
        // a transform.
        gui.clear_transform(uniqueID, ROOT);
        if (scale === 1) return;
        gui.transform_origin(uniqueID, ROOT, 0, 0, 0, 0);
        gui.transform_scale(uniqueID, ROOT, scale, scale);
    }

    /**
     * These are arrow functions, so they keep their document when they are handed over as plain
     * callbacks.
     */
    downFire = (event: RawEvent) => this.input.down(event);
    upFire = (event: RawEvent) => this.input.up(event);
    moveFire = (event: RawEvent) => this.input.move(event);
    wheelFire = (event: RawEvent) => this.input.wheel(event);
    cancelFire = (event: RawEvent) => this.eventMgr.cancelFire(event);

    addCapEventListener(kind: string, listener: GuiListener) {
        // A kind without a list of capture listeners is ignored.
        this.input.capturesOf(kind)?.add(listener);
    }

    removeCapEventListener(kind: string, listener: GuiListener) {
        this.input.capturesOf(kind)?.remove(listener);
    }

    createElement(tag: string): Element | undefined {
        // Without hasOwn, names that plain objects inherit, such as 'constructor', would pass for
        // tags.
        return Object.hasOwn(kinds, tag) ? new kinds[tag](this) : undefined;
    }

    /**
     * Sets a style property. Parses a text if there is a parser for this property, and uses other values as they are.
     */
    applyStyle(style: Style, key: string, value: unknown) {
        const parse = typeof value === 'string' && Object.hasOwn(Tools, key);
        (style as unknown as Record<string, unknown>)[key] = parse ? Tools.analy(key, value) : value;
        return this;
    }

    /** Returns the value of a style property, or undefined if the style doesn't store it. */
    readStyle(style: Style, key: string): unknown {
        // Style keeps a property in a field with an underscore in front, so 'imageClip' is read
        // from _imageClip.
        return (style as unknown as Record<string, unknown>)[`_${key}`];
    }

    isExist(element: Element): boolean {
        // The id must still lead to this very element, and the GUI engine must still have the
        // node.
        return this.elementMap[element.uniqueID] === element && gui.node_is_exist(this.uniqueID, element.uniqueID);
    }

    /**
     * Destroys the node together with its content: the GUI engine returns the ids of the destroyed
     * nodes, and their entries in the map are cleared.
     */
    destroyElement(element: Element) {
        // Ids aren't reused, so the map would keep destroyed elements forever. The command returns no list while the
        // GUI engine is switched off for debugging.
        for (const id of gui.destroy_node(this.uniqueID, element.uniqueID) || []) this.elementMap[id] = undefined;
        this.isRemoveElement = true;
    }

    /**
     * Keeps the node and its entry in the map, so the element can be attached again. Use
     * destroyElement to give it up for good.
     */
    removeElement(element: Element) {
        gui.remove_node(this.uniqueID, element.uniqueID);
        this.isRemoveElement = true;
    }

    /**
     * The id is the key, so adding an element twice still checks it once per frame.
     */
    addScrollEle(element: Element) {
        this.scrollEles.set(element.uniqueID, element);
    }

    removeScrollEle(element: Element) {
        this.scrollEles.delete(element.uniqueID);
    }

    checkScrollEles() {
        for (const element of this.scrollEles.values()) element.checkScroll();
    }

    addNeedDestroyElement(element: Element) {
        this.destroyNotify.push(element);
    }

    calc() {
        gui.calc(this.uniqueID);
    }

    layout() {
        gui.cal_layout(this.uniqueID);
    }

    render = () => {
        // Comes first, so that the scroll check below doesn't meet elements that no longer exist.
        this.cleanUp();
        AnimationControl.loop();
        if (this.dirtyDebug) gui.set_render_dirty(this.uniqueID);
        // Whatever these calls change, such as the size of a canvas, is part of this frame. The
        // scroll check follows them, because they may also change the size of scrolled content.
        this.before.run();
        this.checkScrollEles();
        gui.render(this.uniqueID);
        // Runs once the frame is drawn, when createGUITexture can give up its reference.
        this.after.run();
    };

    private cleanUp() {
        if (!this.isRemoveElement) return;
        // Reset before the notifications, so that a removal made by one of them is handled in the
        // next frame.
        this.isRemoveElement = false;
        // Deleting entries while going through a Map is allowed: the remaining ones are still
        // visited.
        for (const element of this.scrollEles.values()) if (!this.isExist(element)) this.removeScrollEle(element);
        const waiting = this.destroyNotify;
        // The layer is 0 outside the tree, for removed elements as well as for destroyed ones. It
        // is up to notifyDestroy to tell them apart, as CanvasElement does.
        const isGone = (element: Element) => element.layer < 1;
        // The list must be replaced before the calls: a canvas that was only removed adds itself
        // again in notifyDestroy, and that entry has to land in the new list.
        this.destroyNotify = waiting.filter((element) => !isGone(element));
        for (const element of waiting.filter(isGone)) element.notifyDestroy();
    }

    addFramCallBefore(call: FrameCall) {
        this.before.add(call);
    }

    addFramCallAfter(call: FrameCall) {
        this.after.add(call);
    }

    removeFramCallBefore(call: FrameCall) {
        this.before.remove(call);
    }

    removeFramCallAfter(call: FrameCall) {
        this.after.remove(call);
    }

    setClearColor(color?: RGBA) {
        // Having no clear colour differs from the transparent black that the constructor sets.
        if (color) gui.set_clear_color(this.uniqueID, color.r, color.g, color.b, color.a);
        else gui.nullify_clear_color(this.uniqueID);
    }

    bindRenderTarget(frame?: WebGLFramebuffer | null) {
        // Without a framebuffer, the current target stays as it is.
        if (frame) gui.bind_render_target(this.uniqueID, gui.create_render_target(this.uniqueID, frame));
    }

    registerDcss(bytes: Uint8Array | ArrayBuffer) {
        // An ArrayBuffer gets a view of its bytes, without a copy. A Uint8Array is passed as it
        // is, so a view of a part of a buffer stays limited to that part.
        gui.create_class_by_bin(this.uniqueID, bytes instanceof Uint8Array ? bytes : new Uint8Array(bytes));
    }

    /**
     * The result can be passed as class_sheet in the options of a new document, which then shares
     * these classes. The font sheet below works in the same way with font_sheet.
     */
    getClassSheet() {
        return gui.get_class_sheet(this.uniqueID);
    }

    getFontSheet() {
        return gui.get_font_sheet(this.uniqueID);
    }

    addFont(name: string, a = 0, b = 0) {
        gui.add_canvas_font(this.uniqueID, a, b, getAtomnumber(name));
    }

    addFontFace(family: string, names: string, size = 16, weight = 500, x = 0) {
        // The names are separated by white space: 'a b' gives two atoms. The filter drops the
        // empty texts that spaces at the start or end would leave.
        const atoms = Uint32Array.from(names.split(/\s+/).filter(Boolean), getAtomnumber);
        gui.add_font_face(this.uniqueID, x, size, weight, getAtomnumber(family), atoms);
    }

    /**
     * Passes the values on in another order, with the path as an atom number, and returns the
     * handle of the texture. Such a handle is given up with gui.destroy_texture_res.
     */
    createTextureRes(
        path: string,
        width: number,
        height: number,
        pixels: unknown,
        alpha: number,
        format: number,
        bytes: number,
    ): number {
        return gui.create_texture_res(
            this.uniqueID,
            alpha,
            format,
            0,
            getAtomnumber(path),
            width,
            height,
            pixels,
            bytes,
        );
    }

    /**
     * Loads an image into the cache in advance. Keeps a reference until the next frame has been drawn: otherwise, a full
     * cache would remove the image before a widget can show it.
     */
    async createGUITexture(path: string) {
        // The loader supplies the values that create_texture_res takes after the id of the
        // document.
        await loadTexture(getAtomnumber(path), (...texture) => {
            const handle = gui.create_texture_res(this.uniqueID, ...texture);
            // An element that shows the image by then keeps it in the cache. Otherwise, the cache
            // is free to drop it.
            this.addFramCallAfter(() => gui.destroy_texture_res(handle));
        });
    }

    /** Loads an image again, if the GUI engine has it. */
    async renewGUITexture(path: string) {
        // Checked before loading, so that an image that the GUI engine doesn't have costs no load.
        if (!this.isExistTextureRes(path)) return;
        await loadTexture(getAtomnumber(path), (...texture) => gui.renew_texture_res(this.uniqueID, ...texture));
    }

    isExistTextureRes(path: string): boolean {
        return gui.texture_is_exist(this.uniqueID, 0, getAtomnumber(path));
    }

    static nodeInfo(document: number, node: number): unknown {
        // The GUI library may lack this function, so it is looked up as an optional one and tested
        // before the call.
        const info = (gui as { node_info?: (document: number, node: number) => unknown }).node_info;
        if (info) return info(document, node);
        console.warn('已取消接口 _node_info');
        return undefined;
    }

    /** Adds a box for a frame counter to the page. */
    createFPS() {
        // In this module, Document is the class above, so the page is reached through globalThis.
        // Without a page, nothing is added.
        const page = globalThis.document;
        if (!page?.body) return;
        const box = page.createElement('div');
        box.style.cssText = 'position:absolute;left:0;top:0;width:60px;height:26px;z-index:1000000';
        // The span starts empty. Other code can write the count into it through FPSDom.
        this.FPSDom = page.createElement('span');
        this.FPSDom.style.cssText = 'font:bold 20px sans-serif;color:#e00';
        box.append(this.FPSDom);
        page.body.append(box);
    }

    /** Does nothing: documents live as long as the game. */
    destroy() {}
}

/**
 * Id of the node that holds the frame with the notch bar and the body, and that setView scales. No
 * code here creates it.
 */
const ROOT = 1;

/**
 * Null must be ruled out first, because the in operator throws on it.
 */
const isEngine = (from: WebGLRenderingContext | RenderEngine | null): from is RenderEngine =>
    from !== null && 'engine' in from;

function makeEngine(from: WebGLRenderingContext | RenderEngine | null): RenderEngine {
    // An engine that is passed in has been set up before, so only its handle is cloned. Textures
    // and shaders are set up just for a new one.
    if (isEngine(from)) return { engine: gui.clone_engine(from.engine), gl: from.gl };
    const engine = gui.create_engine(from, RES_MGR.inner);
    configureTextures();
    initShaders(engine);
    return { engine, gl: from };
}
