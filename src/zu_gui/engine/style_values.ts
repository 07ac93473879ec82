/*
 * Parses the text of style values into small tuples and gradient objects, and defines their types.
 * Most parsers split the text into words with `wordsOf`, then hand the words to `lengthData` or
 * `color`. Percentages become fractions and colour channels are divided by their maximum. Missing
 * edges are filled in as CSS does, from the opposite or the first edge. Text that can't be read
 * gives a default or undefined, in many cases with a warning, rather than an exception.
 */
import { BorderImageRepeat, Edge, LengthUnitType, RadialGradientShapes, RadialGradientSize } from './enum';
import { warn } from './style_report';

/**
 * A percentage is held as a fraction, so 50% is [Percent, 0.5]. For Auto the number is 0 and has
 * no meaning.
 */
export type ILengthData = [unit: LengthUnitType, value: number];
/**
 * Channels are fractions where 1 is full strength. `color` doesn't limit them, so they can exceed
 * 1.
 */
export type IColor = [r: number, g: number, b: number, a: number];
/** [all edges, top, right, bottom, left]: either the first length is set, or the others. */
export type IBox = (ILengthData | undefined)[];
export type IBorder = [width: ILengthData, color: IColor];
export type ITextShadow = [h: number, v: number, color: IColor, blur: number];
export type IBoxShadow = [h: number, v: number, color: IColor, blur: number, spread: number];
/**
 * Flat, not nested like the shadows, so that it can be spread straight into the arguments of a
 * command.
 */
export type IStroke = [width: number, r: number, g: number, b: number, a: number];
/** Top, right, bottom, left, and the unit of all four. */
export type IClip = [number, number, number, number, LengthUnitType];
/** Top, right, bottom, left, whether the middle is filled (1 or 0), and the unit of the lengths. */
export type ISlice = [number, number, number, number, number, LengthUnitType];
export type IFilter = [kind: number, h: number, s: number, i: number];

/**
 * These indices must match the order of `IBox`.
 */
export const BoxA = 0;
export const BoxT = 1;
export const BoxR = 2;
export const BoxB = 3;
export const BoxL = 4;

/**
 * Places in a shadow tuple. The colour comes third, before the blur, and the last index exists in
 * box shadows alone.
 */
export const IShadowH = 0;
export const IShadowV = 1;
export const IShadowC = 2;
export const IShadowB = 3;
export const IShadowS = 4;

export enum GradientTypes {
    linear = 0,
    radial = 1,
}

export class GradientData {
    _t = GradientTypes.linear;
    /** Angle in degrees, 0 to the right. Only used by linear gradients. */
    direction = 0;
    /** Red, green, blue, alpha and position of each colour stop. */
    color_and_positions: Float32Array = new Float32Array();
    /**
     * The centre, as fractions, and the two fields after it are filled in by `analyCircle` and
     * stay undefined for linear gradients.
     */
    center_x?: number;
    center_y?: number;
    shape?: RadialGradientShapes;
    size?: RadialGradientSize;
}

const { Pixel, Percent, Auto } = LengthUnitType;

/**
 * Keeps four decimals, which hides noise from divisions: 128 / 255 becomes 0.502.
 */
export const clipFloat = (x: number) => Math.round(x * 10000) / 10000 + 0; // Adding 0 turns -0 into 0.
export const clipInt = (x: number) => Math.round(x) + 0;
export const noValue = (value: unknown): value is null | undefined => value === undefined || value === null;

/** Replaces white space by single spaces, and the first ", " in the text by ",". */
export const format_space = (text: string) => text.replace(/\s+/g, ' ').replace(', ', ',');

/**
 * The text isn't trimmed, so a leading space yields an empty first word and shifts the others.
 */
const wordsOf = (text: string) => format_space(text).split(' ');

/**
 * Units are matched in lower case. A bare number other than 0 is rejected: '10' warns and gives
 * [Pixel, 0]. 'px' alone gives 0 without a warning, because Number('') is 0.
 */
export function lengthData(text: string): ILengthData {
    const word = text.trim();
    if (word === 'auto') return [Auto, 0];
    if (word.endsWith('px')) return [Pixel, Number(word.slice(0, -2))];
    if (word.endsWith('%')) return [Percent, Number(word.slice(0, -1)) / 100];
    if (word !== '0') warn(`无效 lengthData : ${text}, 设置为默认 0%`);
    return [Pixel, 0];
}

/**
 * Drops the unit, so '24px' gives 24 and '50%' gives 0.5.
 */
export const lengthNumber = (text: string) => lengthData(text)[1];

export function box(text: string, edge: Edge = Edge.All): IBox {
    const none: IBox = [undefined, undefined, undefined, undefined, undefined];
    // Text is read just for all edges together; for a single edge the box stays empty.
    if (edge !== Edge.All) return none;
    const words = text.split(' ');
    // One word fills the first slot, which lets the setter send a single command.
    if (words.length === 1) return [lengthData(words[0]), undefined, undefined, undefined, undefined];
    // The defaults follow CSS: '10px 20px' gives 10 for top and bottom and 20 for right and left.
    // With three words, left copies right.
    const [top, right, bottom = top, left = right] = words.map((word) => (word ? lengthData(word) : undefined));
    return [undefined, top, right, bottom, left];
}

const hex = (digits: string) => Number.parseInt(digits, 16);
/**
 * Cuts the digits into groups of `size` and divides by the largest value of a group, 15 or 255.
 * 'fc0' in groups of one gives 15/15, 12/15 and 0/15, that is 1, 0.8 and 0.
 */
const hexParts = (digits: string, size: number) =>
    Array.from(
        { length: digits.length / size },
        (_, i) => hex(digits.slice(i * size, (i + 1) * size)) / (16 ** size - 1),
    );

function colorParts(text: string): number[] {
    if (text.startsWith('#')) {
        if (text.length === 4) return [...hexParts(text.slice(1), 1), 1];
        if (text.length === 7) return [...hexParts(text.slice(1), 2), 1];
        if (text.length === 9) return hexParts(text.slice(1), 2);
        // Other lengths, such as '#abcd', give opaque black without a warning.
        return [0, 0, 0, 1];
    }
    if (text.startsWith('rgb')) {
        const clear = text[3] === 'a';
        // `Number` ignores spaces around a part, so it doesn't matter that `format_space` tidies
        // just the first comma.
        const [r, g, b, a] = (clear ? text.trim().slice(5, -1) : text.slice(4, -1)).split(',').map(Number);
        // Alpha is already a fraction and isn't divided. Values above 255 aren't cut off: 300
        // becomes 1.1765.
        return [r / 255, g / 255, b / 255, clear ? a : 1];
    }
    // Colour names end here as well and give transparent black.
    warn(`无效 RGBA : ${text}`);
    return [0, 0, 0, 0];
}

export const color = (text?: string) => colorParts(format_space(text ?? '')).map(clipFloat) as IColor;

export function border(text: string): IBorder {
    const words = wordsOf(text);
    // The colour is the second of two words or the third of three, where the middle word is the
    // line style and is ignored. With any other count the border is opaque black. The colour must
    // not contain spaces, or the count is wrong.
    const place = words.length === 2 ? 1 : words.length === 3 ? 2 : 0;
    return [lengthData(words[0]), place ? color(words[place]) : [0, 0, 0, 1]];
}

const SHADOW = 'Shadow 错误: color | offset-x | offset-y | blur-radius ; example: #fc0 1px 2px 10px';

export function textShadow(text: string): ITextShadow | undefined {
    const words = wordsOf(text);
    // The colour has to come first and be a single word. Nothing is guessed from an incomplete
    // shadow.
    if (words.length !== 4) {
        warn(SHADOW);
        return undefined;
    }
    const [h, v, blur] = words.slice(1).map(lengthNumber);
    return [h, v, color(words[0]), blur];
}

export function boxShadow(text: string): IBoxShadow | undefined {
    const words = wordsOf(text);
    if (words.length !== 4 && words.length !== 5) {
        warn(`${SHADOW} | #fc0 1px 2px 10px 0px`);
        return undefined;
    }
    // The spread is optional and 0 if left out. The result puts the colour before the blur, unlike
    // the text.
    const [h, v, blur, spread = 0] = words.slice(1).map(lengthNumber);
    return [h, v, color(words[0]), blur, spread];
}

export function textStroke(text: string): IStroke | undefined {
    const words = wordsOf(text);
    // Needs a width and then a colour. Other counts give undefined without a warning.
    return words.length === 2 ? [lengthNumber(words[0]), ...color(words[1])] : undefined;
}

export function _clipAnaly(text: string): IClip {
    const lengths = wordsOf(text).map(lengthData);
    const [top = 0, right = top, bottom = top, left = right] = lengths.map((length) => length[1]);
    // The unit of the first length is taken for all four, so the lengths should share one unit.
    return [top || 0, right, bottom, left, lengths[0][0]];
}

export function _sliceAnaly(text: string): ISlice {
    const words = wordsOf(text);
    // The keyword counts when it is the last word; elsewhere it is dropped from the lengths
    // without effect.
    const fill = words.at(-1) === 'fill' ? 1 : 0;
    const lengths = words
        .filter((word) => word !== 'fill')
        .map(lengthData)
        .filter(([unit]) => unit !== Auto);
    const [top = 0, right = top, bottom = top, left = right] = lengths.map((length) => length[1]);
    // No length may be left after filtering, so 'fill' alone gives four zeros, 1 and Pixel. '10%
    // fill' gives 0.1 four times, 1 and Percent.
    return [top, right, bottom, left, fill, lengths[0]?.[0] ?? Pixel];
}

const repeats: Record<string, BorderImageRepeat> = {
    stretch: BorderImageRepeat.Stretch,
    repeat: BorderImageRepeat.Repeat,
    round: BorderImageRepeat.Round,
};

export function _repeatAnaly(word: string): BorderImageRepeat {
    // `hasOwn` keeps inherited names such as 'constructor' from counting as keywords. Words
    // outside the table fall back to Space.
    if (Object.hasOwn(repeats, word)) return repeats[word];
    warn(`无效 BorderImageRepeat : ${word}`);
    return BorderImageRepeat.Space;
}

export function borderImageRepeat(text: string): [BorderImageRepeat, BorderImageRepeat] {
    const [x, y] = wordsOf(text);
    const across = _repeatAnaly(x);
    // One word applies to both directions. It is parsed once, so a bad word warns once.
    return [across, y === undefined ? across : _repeatAnaly(y)];
}

export const imageSource = (text: string) => text.replace('url(', '').replace(')', '');

/** Returns the source, the slices as fractions, and how the edges repeat. */
export function borderImage(text: string) {
    let source = '';
    let repeat = BorderImageRepeat.Space;
    const slices: number[] = [];
    wordsOf(text).forEach((word, at) => {
        // Slices are numbers without a unit, read as hundredths: 'url(a.png) 30 10 round' gives
        // 0.3, 0.1, 0.3, 0.1. The first word, if not a number, is the source; later ones are
        // repeats, and the last of those wins.
        if (!Number.isNaN(Number(word))) slices.push(Number(word) / 100);
        else if (at === 0) source = imageSource(word);
        else repeat = _repeatAnaly(word);
    });
    const [top = 0, right = top, bottom = top, left = right] = slices;
    return [source, top, right, bottom, left, repeat] as const;
}

export function filter(value: unknown): IFilter | undefined {
    if (typeof value !== 'string') {
        console.warn('parse filter fail, value: ', value, '#example: ', 'hsi(10, 10, 10)');
        // A value that isn't text gives a filter of zeros, while text in another form gives
        // undefined.
        return [0, 0, 0, 0];
    }
    const text = value.trim();
    if (!text.startsWith('hsi(') || !text.endsWith(')')) return undefined;
    const [h, s, i] = text.slice(4, -1).split(/\s*,\s*/);
    return [0, Number.parseFloat(h), Number.parseFloat(s), Number.parseFloat(i)];
}

/**
 * CSS measures from the top and the result from the right, hence the 90 degrees: '90deg' gives 0
 * and '0deg' gives -90. A part without 'deg' counts as 0deg.
 */
export const computeAngle = (part: string) => (part.endsWith('deg') ? Number(part.slice(0, -3)) || 0 : 0) - 90;

const MAX_STOPS = 4;

/** Returns the colours and positions from the parts of a gradient. The first part isn't a colour. */
export function analyColorAndPos(parts: string[]): Float32Array {
    const stops: number[] = [];
    // Part 0 is the direction or shape, so stop k comes from part k + 1. Stops beyond the fourth
    // are ignored.
    for (let k = 0; k < MAX_STOPS && k + 1 < parts.length; k++) {
        const [ink, place] = parts[k + 1].trim().split(' ');
        const percent = place?.endsWith('%');
        // Adds five numbers for a stop. Without a percentage the first stop sits at 0 and a later
        // one at 1.
        stops.push(...color(ink), percent ? lengthNumber(place) : k === 0 ? 0 : 1);
        // A later stop without a percentage has been put at the end, so nothing may follow it:
        // '#fff, #000, #fff' yields two stops.
        if (k > 0 && !percent) break;
    }
    return new Float32Array(stops);
}

/**
 * Reads up to the first closing parenthesis and splits at commas, so the stops have to be written
 * in hex form.
 */
const inside = (text: string) => /\(([^)]+)\)/.exec(text)?.[1].split(',');

export function lineGradient(text: string): GradientData | undefined {
    const parts = inside(text);
    if (!parts) return undefined;
    const gradient = new GradientData();
    gradient.direction = computeAngle(parts[0].trim());
    gradient.color_and_positions = analyColorAndPos(parts);
    return gradient;
}

export const analyRadialGradientShape = (word?: string) =>
    word === 'circle' ? RadialGradientShapes.circle : RadialGradientShapes.ellipse;

const radialSizes: Record<string, RadialGradientSize> = {
    'closest-side': RadialGradientSize.ClosestSide,
    'farthest-side': RadialGradientSize.FarthestSide,
    'closest-corner': RadialGradientSize.ClosestCorner,
};

/**
 * 'farthest-corner' needs no entry in the table, because it is the result for unknown or missing
 * words.
 */
export const analyRadialGradientSize = (word = '') =>
    Object.hasOwn(radialSizes, word) ? radialSizes[word] : RadialGradientSize.Farthestcorner;

export function analyCircle(text: string, gradient: GradientData) {
    const words = text.split(' ');
    const at = words.indexOf('at');
    // Both coordinates must follow 'at'; otherwise the centre is 0.5, 0.5. 'circle at 30% 40%'
    // gives 0.3 and 0.4.
    const placed = at >= 0 && words.length > at + 2;
    gradient.shape = analyRadialGradientShape(words[0]);
    gradient.center_x = placed ? lengthNumber(words[at + 1]) : 0.5;
    gradient.center_y = placed ? lengthNumber(words[at + 2]) : 0.5;
    // The size is the word just before 'at'. In 'circle at 30% 40%' that word is 'circle', which
    // isn't a size, so the default applies.
    gradient.size = analyRadialGradientSize(at > 0 ? words[at - 1] : undefined);
}

export function radioGradient(text: string): GradientData | undefined {
    const parts = inside(text);
    if (!parts) return undefined;
    const gradient = new GradientData();
    gradient._t = GradientTypes.radial;
    analyCircle(parts[0], gradient);
    gradient.color_and_positions = analyColorAndPos(parts);
    return gradient;
}

export function background_(text: string): GradientData | undefined {
    const plain = format_space(text);
    // The first letter alone chooses the parser.
    if (plain[0] === 'l') return lineGradient(plain);
    if (plain[0] === 'r') return radioGradient(plain);
    warn(`无效 background : ${text}`);
    return undefined;
}
