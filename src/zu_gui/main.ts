import { loadFlex } from 'engine/gui/shared/flex';
import { ZUSYS } from 'zu_sys/index';
import { showNotice } from 'zu_sys/render/notice';
import { restart } from 'zu_sys/setup/restart';
import { clearGlobal, getGlobal } from 'zu_utils/util/frame_mgr';
import { initCombineImageCfg } from './combine_image/combine';
import { encodeStyle } from './engine/class_file';
import { Document, type DocumentOptions } from './engine/document';
import type { Element } from './engine/element';
import { MathTools } from './engine/math_tools';
import { Style } from './engine/style';
import { FormatEvent } from './root/format_event';
import type { Rect } from './root/pointer_root';
import { type Answers, type BackEntry, Root } from './root/root';
import type { Screen } from './root/screen_stack';
import { ImgMap } from './ui/imgmap';
import { ImgMap as OldImgMap } from './ui/imgmap_old';
import { childrenOf } from './widget/node_kind';
import { Painter } from './widget/painter';
import { registerHandler } from './widget/util';
import type { VNode } from './widget/vnode';
import { type Data, factory, type Widget } from './widget/widget';

declare module 'zu_utils/util/reach' {
    interface Reachable {
        'zu_gui/main': typeof import('zu_gui/main');
    }
}

const MODULE = 'zu_gui/main';

type Size = { width: number; height: number };

/** Size of the GUI in layout units, CSS pixels and canvas pixels, and its margins in CSS pixels. */
export interface ScreenFit {
    layoutSize: Size;
    styleSize: Size;
    renderSize: Size;
    isRotate: boolean;
    styleLeft: number;
    styleTop: number;
    styleRight: number;
    styleBottom: number;
}

let isStarted = false;
let root: Root | undefined;
let document: Document;
let canvas: HTMLCanvasElement;
const hooks: (() => void)[] = [];

function windowFit(): ScreenFit {
    const { screen, devicePixelRatio: ratio = 1 } = globalThis as Partial<Window & typeof globalThis>;
    const size = screen ? { width: screen.availWidth, height: screen.availHeight } : { width: 500, height: 300 };
    const renderSize = screen ? { width: size.width * ratio, height: size.height * ratio } : size;
    const margins = { styleLeft: 0, styleTop: 0, styleRight: 0, styleBottom: 0 };
    return { layoutSize: size, styleSize: size, renderSize, isRotate: false, ...margins };
}

/** Sets the size of the canvas and returns its number of pixels per CSS pixel. */
export function initSize(target: HTMLCanvasElement, fit: ScreenFit): number {
    const { renderSize, styleSize, isRotate } = fit;
    const ratio = renderSize.width / styleSize.width;
    const across = fit.styleLeft + fit.styleRight;
    const down = fit.styleTop + fit.styleBottom;
    const drawn = [renderSize.width + across * ratio, renderSize.height + down * ratio];
    const shown = [styleSize.width + across, styleSize.height + down];
    if (isRotate) {
        drawn.reverse();
        shown.reverse();
    }
    [target.width, target.height] = drawn;
    if (target.style) Object.assign(target.style, { width: `${shown[0]}px`, height: `${shown[1]}px` });
    return ratio;
}

export const optionsOf = (fit: ScreenFit, pixilRato: number): DocumentOptions => ({
    offsetX: fit.styleLeft,
    offsetY: fit.styleTop,
    right: fit.styleRight,
    bottom: fit.styleBottom,
    isRotate: fit.isRotate,
    viewPortWidth: fit.renderSize.width,
    viewPortHeight: fit.renderSize.height,
    styleWidth: fit.styleSize.width,
    styleHeight: fit.styleSize.height,
    pixilRato,
});

export function setDefaultFont(target: Document) {
    target.addFont('arial', 0.3, 0.3);
    target.addFontFace('arial', 'arial');
    Style.FontFamilyList.push('arial');
    target.sheet.setDefaultStyle(encodeStyle({ fontFamily: 'arial', fontSize: '16px' }));
}

function makeContext(): WebGLRenderingContext {
    const antialias = ZUSYS.Env.get<boolean>('antialias') ?? false;
    const settings = { antialias, alpha: false, depth: true, stencil: true, preserveDrawingBuffer: false };
    const gl = canvas.getContext('webgl', settings) as WebGLRenderingContext | null;
    if (!gl) throw new Error('this device has no WebGL');
    canvas.addEventListener?.('webglcontextlost', offerRestart);
    return gl;
}

/**
 * Called when the WebGL context is lost, which can happen to a game in the background. Only a restart restores the
 * images.
 */
function offerRestart() {
    canvas.style.visibility = 'hidden'; // Some browsers show a broken image for a lost context.
    clearGlobal();
    const showRestartNotice = () =>
        showNotice('画面需要重新载入', '学校里的一切都已经保存好', '回到学校', () => restart(showRestartNotice));
    showRestartNotice();
}

async function start(fit: ScreenFit) {
    await loadFlex();
    const ratio = initSize(canvas, fit);
    const { width, height } = fit.layoutSize;
    const margins = { top: fit.styleTop, left: fit.styleLeft };
    document = new Document(width, height, makeContext(), { ...optionsOf(fit, ratio), ...margins });
    ImgMap.vdocument = document;
    OldImgMap.vdocument = document;
    const page = globalThis as { __isNew?: boolean; vdocument?: Document };
    document.isNew = page.__isNew ?? true;
    page.vdocument = document;
    getGlobal().setPermanent(document.render);
    setDefaultFont(document);
    MathTools.Init();
    await Promise.all([registerHandler(document), initCombineImageCfg()]);
}

/** Starts the GUI on the game's canvas. Rejects if this fails; the boot code then offers a retry. */
export async function init(target: HTMLCanvasElement, _memory?: number, fit?: ScreenFit) {
    ZUSYS.Log.set('zu_gui/**/*', ZUSYS.Log.LogLevel.warn);
    if (isStarted) {
        if (ZUSYS.Log.cc.error(MODULE)) ZUSYS.Log.log('init gui fail, message:', 'main root is exist');
        return;
    }
    isStarted = true;
    canvas = target;
    try {
        await start(fit ?? ZUSYS.Env.get<ScreenFit>('adaptiveResult') ?? windowFit());
    } catch (error) {
        isStarted = false;
        if (ZUSYS.Log.cc.error(MODULE)) ZUSYS.Log.log('init gui fail, message:', (error as Error).message);
        throw error;
    }
}

/**
 * Returns keyframes from the sheet of the element's widget. For the root element of a widget, also searches the sheets
 * of the widgets that place it.
 */
function findKeyFrames(element: Element, name: string) {
    let node: VNode | null | undefined = (element as Element & { virtual?: VNode }).virtual;
    while (node) {
        const frames = node.widget?.getSheet()?.keyframes?.[name];
        if (frames) return frames;
        const parent: VNode | null | undefined = node.parent;
        node = parent?.realNode ? undefined : parent;
    }
    return undefined;
}

function listen(): FormatEvent {
    const format = new FormatEvent(document);
    format.format(canvas);
    format.addDownListener(document.downFire);
    format.addUpListener(document.upFire);
    format.addMoveListener(document.moveFire);
    format.addWheelListener(document.wheelFire);
    format.addCancelListener(document.cancelFire);
    return format;
}

/** Mounts the widget that holds all screens. */
export function openRoot(name = 'zu_gui-root-root', props?: Data): Root {
    const widget = factory(name, new Painter(document));
    if (!(widget instanceof Root)) throw new Error(`openRoot fail, widget is not exist!, name:${name}`);
    if (props) widget.setProps(props);
    widget.create();
    const format = listen();
    widget.mount(document.body);
    // Set before the first paint, so that `getRoot` already works during it.
    root = widget;
    Style.setAnimationCfgRequest(findKeyFrames);
    widget.paint();
    widget.eventFormat = format;
    widget.canvas = canvas;
    // The window size may have changed while the first fonts were loading.
    const fit = ZUSYS.Env.get<ScreenFit | undefined>('adaptiveResult');
    if (fit) resetSize(fit);
    for (const hook of hooks) hook();
    return widget;
}

export const getRoot = () => root as Root;
export const open = (name: string, props?: Data) => getRoot().open(name, props);
export const popNew = (name: string, props?: Data, ...answers: Answers) => getRoot().popNew(name, props, ...answers);
export const close = (screen: Screen) => getRoot().close(screen);

export function openTip(name: string, props?: Data, ...answers: Answers) {
    getRoot().openTip(name, props, ...answers);
}

export const popLink = (entry: BackEntry, name: string, props?: Data, ...answers: Answers) =>
    getRoot().popLink(entry, name, props, ...answers);
export const linkClose = (first: BackEntry, second: BackEntry) => getRoot().linkClose(first, second);
export const forbidEvent = (milliseconds?: number, rect?: Rect) => getRoot().forbidEvent(milliseconds, rect);
export const isForbidBack = () => getRoot().forbidBack;
export const isPreventScroll = () => getRoot().preventScroll;

/** Registers a function that is called when the root has been opened. */
export const registerGUIInitHook = (hook: () => void) => hooks.push(hook);

export function log(..._lines: unknown[]) {}

function reapplyClasses(node: VNode) {
    const { realNode } = node;
    if (realNode) {
        const classes = realNode.className;
        realNode.className = [];
        realNode.className = classes;
    }
    childrenOf(node).forEach(reapplyClasses);
}

function repaintImageWidgets(widget: Widget) {
    if (!(widget instanceof ImgMap)) {
        widget.children.forEach(repaintImageWidgets);
        return;
    }
    widget.setProps(widget.props);
    widget.paint();
    if (widget.tree) reapplyClasses(widget.tree);
}

/** Adapts the GUI to a changed screen size. */
export function resetSize(fit: ScreenFit, repaintImages?: boolean) {
    if (!root) return;
    const ratio = initSize(root.canvas!, fit);
    document.resetSize(fit.layoutSize.width, fit.layoutSize.height, optionsOf(fit, ratio));
    root.tree!.realNode!.setAttribute('keeptransform', true);
    if (repaintImages) repaintImageWidgets(root);
}
