import type { ImageDecs } from 'zu_gui/combine_image/combine';
import { AnimationControl } from './animation';
import { Animatable, AnimeTools, type KeyFrames, type RuntimeAnimation } from './animation_tools';
import type { Element } from './element';
import { type Edge, LengthUnitType, type UndefinedType } from './enum';
import { gui } from './gui_lib';
import type { StyleCommand } from './gui_style';
import { AtlasStyle } from './style_atlas';
import {
    Kept,
    type StyleProperty,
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

/** One write-only property for each style property: setting it tells the engine. */
const Properties = class extends Kept {} as new () => Kept & StyleValues;
for (const [name, set] of Object.entries(setters)) {
    Object.defineProperty(Properties.prototype, name, {
        configurable: true,
        set(this: StyleTarget, value: never) {
            set(this, value);
        },
    });
}

/** The style of one element, with its running animations and those who listen to them. */
export class Style extends Properties implements StyleTarget {
    /** Names of the registered font families. */
    static FontFamilyList: string[] = [];
    /** Styles without an element, for the next ones. */
    static recycleList: Style[] = [];
    static AnimationCfgRequest?: (element: Element, name: string) => KeyFrames | undefined;

    /** By animation name. */
    _animListenerMap = new Map<string, Slots>();
    _animListenerHookMap = new Map<string, Slots>();
    /** Where the pictures lie in their sheets; only of documents without `isNew`. */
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

    /** Binds the style to its element. */
    createCall(element: Element) {
        this.element = element;
        this.animations = new Animatable(element);
        this.lookup = undefined;
    }

    /** Forgets the element and all that was told of it. */
    removeCall() {
        AnimationControl.remove(this.animations);
        this.animations.clear();
        this._animListenerMap.clear();
        this._animListenerHookMap.clear();
        this._imageDecs = undefined;
        this._borderImageDecs = undefined;
        Object.assign(this, new Kept());
    }

    /** Accepted, and of no effect: texts break by their white space. */
    set overflowWrap(_value: unknown) {}

    /** Default styles come as a sheet: one by one they do nothing. */
    static addDefaultStyle(_name: string, _value: unknown) {}
    static getDefaultStyle(_name: string): undefined {}

    /** Says where the keyframes of a name are found. */
    static setAnimationCfgRequest(request: (element: Element, name: string) => KeyFrames | undefined) {
        Style.AnimationCfgRequest = request;
    }

    /** Whether pictures go to the engine by their path. */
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

    // ---- pictures of documents without `isNew`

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

    // ---- pictures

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

    /** The engine has no way to take a property back. */
    setStyleUndefined(_property: UndefinedType) {}

    private setEdge(command: 'set_margin' | 'set_padding' | 'set_position', edge: Edge, [unit, value]: ILengthData) {
        if (unit === LengthUnitType.Pixel) this.send(command, edge, value);
        else if (unit === LengthUnitType.Percent) this.send(`${command}_percent`, edge, value);
        else if (command === 'set_margin') this.send('set_margin_auto', edge);
    }

    /** Shows one cell of a picture that holds many. Cells over 1 are pixels of the element's box, others shares. */
    setSrcFrameUv(): boolean {
        if (!this.isNew) return this.setSrcFrameUvOld();
        const { cellId, cellWidth, cellHeight } = this.element.attributes;
        if (cellId === undefined || !cellWidth || !cellHeight || this.element.isDestroy) return false;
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

    /** Starts what is listed and not playing yet, and stops what is no longer listed. */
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
        for (const name of [...animations.keys()]) {
            if (names.has(name)) continue;
            this.animations.removeByName(name);
            this.delAnimListener(name);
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

    /** `kind` is start or loop; anything else is the end. */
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
        this.announce(name, 'start');
    }

    animLoop(name: string, _runs: number, _element: Element) {
        this.announce(name, 'loop');
    }

    animEnd(name: string, _element: Element) {
        this.announce(name, 'end');
    }

    /** Hooks hear of it at every element on the way up, which ends at the first listener. */
    private announce(name: string, moment: Moment) {
        this._animListenerHookMap.get(name)?.[moment]?.();
        const listener = this._animListenerMap.get(name)?.[moment];
        if (listener) listener();
        else this.element.parentNode?.style.announce(name, moment);
    }
}

/** Another way for some properties in documents without `isNew`. */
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
