import * as motion from './style_motion';
import { error, log, switches, warn } from './style_report';
import * as values from './style_values';
import { wordParsers } from './style_words';

export { StyleMap, StyleReflectMap } from './style_map';
export * from './style_motion';
export * from './style_values';
export * from './style_vectors';

export enum BackgroundColorType {
    RGBA = 1,
    RGB = 2,
}

export const ScrollPaths = { x: 1, y: 2, xy: 3, X: 'x', Y: 'y', XY: 'xy' } as const;
export const ScrollTypes = { none: 0, xianpi: 1, NONE: 'none', XianPi: 'xianpi' } as const;

// Unused: style values are plain lists. These names are exported for compatibility.
export class Transform {}
export class Shadow {}
export class OverFlow {}
export class BoxData {}
export const ITransT = 0;
export const ITransR = 1;
export const ITransS = 2;
export const ITransM = 3;
export const ITransM3 = 4;

export class RGB {
    constructor(
        public r = 0,
        public g = 0,
        public b = 0,
    ) {}
}

export class RGBA extends RGB {
    constructor(
        r = 0,
        g = 0,
        b = 0,
        public a = 1,
    ) {
        super(r, g, b);
    }
}

export class FlexBasis {
    auto?: boolean;
    value?: number;
}

export class ScrollInfo {
    path?: number;
    style: number = ScrollTypes.none;
}

const { color, format_space, lengthData, lengthNumber, noValue } = values;

const box = (text: string) => values.box(format_space(text));
const same = (text: string) => text;
const nothing = () => 0;

/**
 * Returns a parser for numbers and the words in `fixed`. Any other text gives `other`, with a warning if there is a
 * `name`.
 */
const numeric =
    <T>(other: T, name?: string, fixed: Record<string, number> = {}) =>
    (text: string): number | T => {
        if (Object.hasOwn(fixed, text)) return fixed[text];
        const number = Number(text);
        if (!Number.isNaN(number)) return number;
        if (name) warn(`无效 ${name} : ${text}`);
        return other;
    };

function flexBasis(text: string) {
    return Object.assign(new FlexBasis(), text === 'auto' ? { auto: true } : { value: lengthNumber(text) });
}

function scroll(text: string) {
    const paths: Record<string, number> = { x: ScrollPaths.x, y: ScrollPaths.y, xy: ScrollPaths.xy };
    return Object.assign(new ScrollInfo(), { path: paths[text.split(' ')[0]] });
}

/**
 * Parsers of style properties, by the name of the property, and their helper functions. A parser converts a text to the
 * value of the property, has no state and never throws.
 */
export const Tools = {
    ...motion,
    ...wordParsers,

    width: lengthData,
    height: lengthData,
    minWidth: lengthData,
    maxWidth: lengthData,
    minHeight: lengthData,
    maxHeight: lengthData,
    left: lengthData,
    top: lengthData,
    right: lengthData,
    bottom: lengthData,
    marginTop: lengthData,
    marginRight: lengthData,
    marginBottom: lengthData,
    marginLeft: lengthData,
    paddingTop: lengthData,
    paddingRight: lengthData,
    paddingBottom: lengthData,
    paddingLeft: lengthData,
    letterSpacing: lengthData,
    lineHeight: lengthData,
    outlineWidth: lengthData,
    outlineOffset: lengthData,

    borderRadius: lengthNumber,
    fontSize: lengthNumber,
    textIndent: lengthNumber,
    wordSpacing: (text?: string) => (noValue(text) ? undefined : lengthNumber(text)),

    color,
    backgroundColor: color,
    borderColor: color,
    outlineColor: color,
    background: (text: string) => values.background_(format_space(text)),
    textGradient: (text: string) => values.background_(format_space(text)),

    margin: box,
    padding: box,
    borderWidth: box,
    border: values.border,
    textShadow: values.textShadow,
    boxShadow: values.boxShadow,
    textStroke: values.textStroke,

    imageClip: values._clipAnaly,
    borderImageClip: values._clipAnaly,
    borderImageSlice: values._sliceAnaly,
    borderImage: values.borderImage,
    borderImageRepeat: values.borderImageRepeat,
    borderImageSource: values.imageSource,
    backgroundImage: values.imageSource,

    fontFamily: same,
    textContent: same,
    direction: same,
    fontVariant: nothing,
    textOverflow: nothing,
    unicodeBidi: nothing,
    outlineStyle: nothing,

    opacity: numeric(1, 'opacity'),
    zIndex: numeric(undefined, 'zIndex'),
    flexGrow: numeric(0, undefined, { inherit: 0 }),
    flexShrink: numeric(0, undefined, { initial: 1, inherit: 1 }),
    cellId: Number,
    flexBasis,
    filter: values.filter,
    scroll,

    lengthData,
    boxOneSide: lengthData,
    box: values.box,
    background_: values.background_,
    lineGradient: values.lineGradient,
    radioGradient: values.radioGradient,
    computeAngle: values.computeAngle,
    analyColorAndPos: values.analyColorAndPos,
    analyCircle: values.analyCircle,
    analyRadialGradientShape: values.analyRadialGradientShape,
    analyRadialGradientSize: values.analyRadialGradientSize,
    _clipAnaly: values._clipAnaly,
    _sliceAnaly: values._sliceAnaly,
    _repeatAnaly: values._repeatAnaly,
    format_space,
    noValue,
    clipFloat: values.clipFloat,
    clipInt: values.clipInt,

    /** Parses `text` as the property `name`. */
    analy(name: string, text: string): unknown {
        const parse = Object.hasOwn(Tools, name) ? (Tools as Record<string, unknown>)[name] : undefined;
        if (typeof parse === 'function') return parse(text);
        error(`无法解析：${name}`);
        return undefined;
    },

    log,
    warn,
    error,
    notSupposeStyle: (name: string) => log(`暂不支持属性 ${name}`),

    get logFlag() {
        return switches.log;
    },
    set logFlag(on: boolean) {
        switches.log = on;
    },
    get warnFlag() {
        return switches.warn;
    },
    set warnFlag(on: boolean) {
        switches.warn = on;
    },
    get errorFlag() {
        return switches.error;
    },
    set errorFlag(on: boolean) {
        switches.error = on;
    },
    get isDev() {
        return switches.dev;
    },
    set isDev(on: boolean) {
        switches.dev = on;
    },
};
