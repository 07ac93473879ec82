import type { ImageDecs } from 'zu_gui/combine_image/combine';
import { AnimationControl } from './animation';
import { Animatable, AnimeTools, type KeyFrames, type RuntimeAnimation } from './animation_tools';
import type { Element } from './element';
import { type Edge, LengthUnitType, type UndefinedType } from './enum';
import { gui } from './gui_lib';
import type { StyleCommand } from './gui_style';
import { AtlasStyle } from './style_atlas';
import {
    type StyleProperty,
    StyleState,
    type StyleTarget,
    type StyleValues,
    sendClip,
    sendSlice,
    setters,
} from './style_setters';
import { type AnimationCmd, type IColor, type ILengthData, imageSource, Tools } from './tools';

type Listener = () => void;
type Moment = 'start' | 'loop' | 'end';
type Slots = Partial<Record<Moment, Listener>>;

const momentOf = (kind: string): Moment => (kind === 'start' || kind === 'loop' ? kind : 'end');

/** One write-only property for each function in `setters`. */
const Properties = class extends StyleState {} as new () => StyleState & StyleValues;
for (const [name, set] of Object.entries(setters)) {
    Object.defineProperty(Properties.prototype, name, {
        configurable: true,
        set(this: StyleTarget, value: never) {
            set(this, value);
        },
    });
}

/** The style of an element, with its running animations and their listeners. */
export class Style extends Properties implements StyleTarget {
    /** Names of the registered font families. */
    static FontFamilyList: string[] = [];
    /** Styles without an element, for reuse. */
    static recycleList: Style[] = [];
    static AnimationCfgRequest?: (element: Element, name: string) => KeyFrames | undefined;

    /** Listeners by animation name. */
    _animListenerMap = new Map<string, Slots>();
    _animListenerHookMap = new Map<string, Slots>();
    /** Position of the image in its atlas; only used in documents without `isNew`. */
    _imageDecs?: ImageDecs;
    _borderImageDecs?: ImageDecs;
    private element!: Element;
    private animations!: Animatable;
    private lookup?: AtlasStyle;

    constructor(element: Element) {
        super();
        this.createCall(element);
    }

    static create(element: Element) {
        const style = Style.recycleList.pop();
        style?.createCall(element);
        return style ?? new Style(element);
    }

    /** Binds the style to an element. */
    createCall(element: Element) {
        this.element = element;
        this.animations = new Animatable(element);
        this.lookup = undefined;
    }

    /** Resets the style, so that it can be used for another element. */
    removeCall() {
        AnimationControl.remove(this.animations);
        this.animations.clear();
        this._animListenerMap.clear();
        this._animListenerHookMap.clear();
        this._imageDecs = undefined;
        this._borderImageDecs = undefined;
        Object.assign(this, new StyleState());
    }

    /** Ignored: `whiteSpace` controls line breaks. */
    set overflowWrap(_value: unknown) {}

    /** Does nothing: default styles are set together, as a sheet. */
    static addDefaultStyle(_name: string, _value: unknown) {}
    static getDefaultStyle(_name: string): undefined {}

    /** Sets the function that finds keyframes by name. */
    static setAnimationCfgRequest(request: (element: Element, name: string) => KeyFrames | undefined) {
        Style.AnimationCfgRequest = request;
    }

    /** Whether images are passed to the GUI engine by path. */
    get isNew() {
        return this.element.document.isNew;
    }

    get isText() {
        return this.element.tag === 'span';
    }

    send(command: StyleCommand, ...args: unknown[]) {
        gui[command](this.element.document.uniqueID, this.element.uniqueID, ...args);
    }

    setSrc(source: string) {
        this.backgroundImage = source;
    }

    setBorderImageSource(text: string) {
        this.borderImageSource = text;
    }

    // ---- images in documents without `isNew`

    private get atlas() {
        this.lookup ??= new AtlasStyle(this, this.element);
        return this.lookup;
    }

    get imageDecs() {
        return this._imageDecs;
    }

    setSrcOld(source: string) {
        this.atlas.setSource(source);
    }

    setImage(image: ImageDecs) {
        this.atlas.setImage(image);
    }

    setBorderImageSourceOld(text: string) {
        const source = imageSource(text);
        if (source) this.atlas.setBorderSource(source);
    }

    setSrcFrameUvOld(): boolean {
        return this.atlas.setCell();
    }

    activeImageClipOld() {
        this.atlas.sendClip();
    }

    activeBorderImageClipOld() {
        this.atlas.sendBorderClip();
    }

    activeBorderImageSliceOld() {
        this.atlas.sendSlice();
    }

    // ---- other styles

    activeImageClip() {
        if (this._imageClip) sendClip(this, 'set_image_clip', this._imageClip);
    }

    activeBorderImageClip() {
        if (this._borderImageClip) sendClip(this, 'set_border_image_clip', this._borderImageClip);
    }

    activeBorderImageSlice() {
        if (this._borderImageSlice) sendSlice(this, this._borderImageSlice);
    }

    setMarginValue(edge: Edge, value: ILengthData) {
        this.setEdge('set_margin', edge, value);
    }

    setPaddingValue(edge: Edge, value: ILengthData) {
        this.setEdge('set_padding', edge, value);
    }

    setPositionTRBL(edge: Edge, value: ILengthData) {
        this.setEdge('set_position', edge, value);
    }

    setBorderValue(edge: Edge, [unit, value]: ILengthData) {
        if (unit === LengthUnitType.Pixel) this.send('set_border', edge, value);
    }

    setBorderColor(_edge: Edge, color: IColor) {
        this.send('set_border_color', ...color);
    }

    /** Does nothing: the GUI engine has no general command to reset a property. */
    setStyleUndefined(_property: UndefinedType) {}

    private setEdge(command: 'set_margin' | 'set_padding' | 'set_position', edge: Edge, [unit, value]: ILengthData) {
        if (unit === LengthUnitType.Pixel) this.send(command, edge, value);
        else if (unit === LengthUnitType.Percent) this.send(`${command}_percent`, edge, value);
        else if (command === 'set_margin') this.send('set_margin_auto', edge);
    }

    /** Shows one cell of an image that contains many. */
    setSrcFrameUv(): boolean {
        if (!this.isNew) return this.setSrcFrameUvOld();
        const { cellId, cellWidth, cellHeight } = this.element.attributes;
        if (cellId === undefined || !cellWidth || !cellHeight || this.element.isDestroy) return false;
        // Cell sizes are fractions of the image, or pixels of the element's box if `cellWidth` is above 1.
        const pixels = cellWidth > 1 && this.element.width > 0;
        const width = pixels ? this.element.width : 1;
        const height = pixels ? this.element.height : 1;
        const columns = Math.max(1, Math.floor(width / cellWidth));
        const x = (cellId % columns) * cellWidth;
        const y = Math.floor(cellId / columns) * cellHeight;
        this.imageClip = [
            y / height,
            (x + cellWidth) / width,
            (y + cellHeight) / height,
            x / width,
            LengthUnitType.Percent,
        ];
        return true;
    }

    /** Starts the listed animations that aren't running yet, and stops those that are no longer listed. */
    set animation(list: AnimationCmd[] | null | undefined) {
        const { animations } = this.animations;
        this.restartClock();
        const names = new Set<string>();
        for (const cmd of list ?? []) {
            names.add(cmd.name);
            if (animations.has(cmd.name)) continue;
            const frames = Style.AnimationCfgRequest?.(this.element, cmd.name);
            if (frames) this.animations.add(AnimeTools.initRuntimeAnimation(cmd, frames));
            else Tools.warn(`无效 animation : ${cmd.name}`);
        }
        for (const [name, animation] of [...animations]) {
            if (names.has(name)) continue;
            this.animations.removeByName(name);
            this.delAnimListener(name);
            AnimationControl.finish(animation, this.element);
        }
        this.register();
    }

    addAnimation(animation: RuntimeAnimation) {
        this.restartClock();
        this.animations.add(animation);
        this.register();
    }

    removeAnimation(name: string) {
        this.animations.removeByName(name);
        this.register();
    }

    private restartClock() {
        if (this.animations.animations.size) return;
        this.animations.lastTime = undefined;
        this.animations.delayTime = 0;
    }

    private register() {
        if (this.animations.animations.size) AnimationControl.add(this.animations);
        else AnimationControl.remove(this.animations);
    }

    /** `kind` is "start" or "loop"; anything else stands for the end. */
    addAnimListener(name: string, kind: string, listener: Listener) {
        this._animListenerMap.set(name, { ...this._animListenerMap.get(name), [momentOf(kind)]: listener });
    }

    delAnimListener(name: string) {
        this._animListenerMap.delete(name);
    }

    addAnimListenerHook(name: string, kind: string, hook: Listener) {
        this._animListenerHookMap.set(name, { ...this._animListenerHookMap.get(name), [momentOf(kind)]: hook });
    }

    animStart(name: string, _element: Element) {
        this.notifyListeners(name, 'start');
    }

    animLoop(name: string, _runs: number, _element: Element) {
        this.notifyListeners(name, 'loop');
    }

    animEnd(name: string, _element: Element) {
        this.notifyListeners(name, 'end');
    }

    /** Calls the nearest listener, starting with this element and going up, and every hook on the way. */
    private notifyListeners(name: string, moment: Moment) {
        this._animListenerHookMap.get(name)?.[moment]?.();
        const listener = this._animListenerMap.get(name)?.[moment];
        if (listener) listener();
        else this.element.parentNode?.style.notifyListeners(name, moment);
    }
}

/** Setters that documents without `isNew` use instead of the usual ones. */
const older: { [K in StyleProperty]?: (style: Style, value: NonNullable<StyleValues[K]>) => void } = {
    backgroundImage: (style, source) => style.setSrcOld(source),
    borderImageSource: (style, text) => style.setBorderImageSourceOld(text),
    imageClip(style, clip) {
        style._imageClip = clip;
        style.activeImageClipOld();
    },
    borderImageClip(style, clip) {
        style._borderImageClip = clip;
        style.activeBorderImageClipOld();
    },
    borderImageSlice(style, slice) {
        style._borderImageSlice = slice;
        style.activeBorderImageSliceOld();
    },
};

for (const [name, setOld] of Object.entries(older)) {
    const set = setters[name as StyleProperty];
    Object.defineProperty(Style.prototype, name, {
        configurable: true,
        set(this: Style, value: never) {
            if (this.isNew) set(this, value);
            else if (!Tools.noValue(value)) setOld(this, value);
        },
    });
}
