/*
 * Turns the text of transform and animation styles into typed values, and interpolates such values
 * between two keyframes. `transform` splits its text into functions and lets a reader for each
 * append an entry to a list, which `readTransform` folds into one rotation, translation and scale.
 * The mix functions take the progress `p` first, then the earlier and the later value, and build
 * up from single numbers to whole transforms. `animation` is separate: it reads a comma-separated
 * list of animation commands.
 */
import { LengthUnitType } from './enum';
import { error, warn } from './style_report';
import { clipFloat, format_space, type IClip, type ILengthData, lengthData } from './style_values';

export enum ITransformDataType {
    translate = 't',
    scale = 's',
    rotateZ = 'r',
}

export const ITransformDataTypes = ['r', 't', 's'];

export type IVector2 = [x: number, y: number];
export type ILengthVector2 = [x: ILengthData, y: ILengthData];
/**
 * The tag `t` is also the name of the field in `EnumTransformData` that holds `d`; `readTransform`
 * relies on this.
 */
export type ITransformEntry = { t: 't'; d: ILengthVector2 } | { t: 's'; d: IVector2 } | { t: 'r'; d: number };

/** Rotation in degrees (`r`), translation (`t`) and scale (`s`), as in keyframes. */
export class EnumTransformData {
    r = 0;
    t: ILengthVector2 = [
        [LengthUnitType.Pixel, 0],
        [LengthUnitType.Pixel, 0],
    ];
    /**
     * The defaults change nothing: no rotation, no shift and a scale of 1. Mixing uses them for a
     * missing side.
     */
    s: IVector2 = [1, 1];
}

export class AnimationCmd {
    /**
     * Durations and delays are in milliseconds. An `iteration` of -1 stands for endless
     * repetition.
     */
    duration = 0;
    timingFunction: string | ((share: number) => number) = 'linear';
    delayTime = 0;
    iteration = 1;
    direction = 'normal';
    fillMode = 'none';

    constructor(public name: string) {}
}

/**
 * A function, so that each caller gets a tuple of its own instead of sharing one that can be
 * changed.
 */
const zero = (): ILengthData => [LengthUnitType.Pixel, 0];

/** Returns the arguments of a transform function. */
const argumentsOf = (piece: string) =>
    piece
        .slice(piece.indexOf('(') + 1)
        .split(')')[0]
        .split(',');
/**
 * Needs a parenthesis in the piece; without one, `slice(0, -1)` would only cut off the last
 * character. `transform` checks this before calling a reader.
 */
const nameOf = (piece: string) => piece.slice(0, piece.indexOf('('));

export function _translate(piece: string, list: ITransformEntry[]) {
    const text = format_space(piece);
    const [x, y = x] = argumentsOf(text).map((part) => part.trim());
    const name = nameOf(text);
    // Functions, so that only the lengths of the chosen form are parsed. A single argument of
    // `translate` counts for both axes.
    const known: Record<string, () => ILengthVector2> = {
        translate: () => [lengthData(x), lengthData(y)],
        translateX: () => [lengthData(x), zero()],
        translateY: () => [zero(), lengthData(x)],
    };
    // Other names that begin with `t` give a zero shift. `hasOwn` keeps an inherited name such as
    // `toString` from being taken for a known one.
    list.push({ t: 't', d: Object.hasOwn(known, name) ? known[name]() : [zero(), zero()] });
}

export function _scale(piece: string, list: ITransformEntry[]) {
    const [x, y = x] = argumentsOf(piece).map((part) => Number(part.trim()));
    // `scale(2)` gives [2, 2], `scaleX(2)` gives [2, 1] and `scaleY(2)` gives [1, 2].
    const known: Record<string, IVector2> = { scale: [x, y], scaleX: [x, 1], scaleY: [1, x] };
    const name = nameOf(piece);
    list.push({ t: 's', d: Object.hasOwn(known, name) ? known[name] : [1, 1] });
}

export function _rotate(piece: string, list: ITransformEntry[]) {
    const text = format_space(piece);
    const name = nameOf(text);
    const degrees = Number(argumentsOf(text).join(',').trim().replace('deg', ''));
    list.push({ t: 'r', d: name === 'rotate' || name === 'rotateZ' ? degrees : 0 });
}

/** Ignored: matrices aren't supported. */
export function _matrix(_piece: string, _list: ITransformEntry[]) {}

const functions: Record<string, (piece: string, list: ITransformEntry[]) => void> = {
    m: _matrix,
    t: _translate,
    s: _scale,
    r: _rotate,
};

export function transform(text: string): ITransformEntry[] {
    const list: ITransformEntry[] = [];
    // Splitting at ") " removes the closing parenthesis from every piece but the last, which is
    // why `argumentsOf` accepts pieces with and without it.
    for (const piece of format_space(text).split(') ')) {
        // The first letter alone picks the reader, so `skewX(5deg)` goes to `_scale` and adds a
        // scale of 1. A piece with an unknown letter is reported, and the remaining pieces are
        // still read.
        const read = functions[piece[0]];
        if (!read) warn(`无效 transform : ${text}`);
        else if (piece.includes('(')) read(piece, list);
    }
    return list;
}

export function translate(text: string): ILengthVector2 {
    const [x, y = x] = format_space(text).split(',');
    return [lengthData(x), lengthData(y)];
}

export const ananly_translate = (text: string) => lengthData(format_space(text));
export const translateX = ananly_translate;
export const translateY = ananly_translate;

export function scale(text: string): IVector2 {
    const [x, y = x] = format_space(text).split(',').map(Number);
    return [x, y];
}

export const rotate = (text: string) => Number(format_space(text).trim().replace('deg', ''));

export function transformOrigin(text: string): ILengthVector2 {
    const [x, y = x] = format_space(text).split(' ');
    return [lengthData(x), lengthData(y)];
}

export function readTransform(list: ITransformEntry[]): EnumTransformData {
    const state = new EnumTransformData();
    // A later entry of the same kind replaces the earlier one. The tuples are shared with the
    // list, so use `copyEnumTransformData` before changing them.
    for (const entry of list) Object.assign(state, { [entry.t]: entry.d });
    return state;
}

export const copyLengthData = ([unit, value]: ILengthData): ILengthData => [unit, value];

export function copyEnumTransformData(from?: Partial<EnumTransformData>): EnumTransformData {
    const copy = new EnumTransformData();
    if (from?.r !== undefined) copy.r = from.r;
    if (from?.s) copy.s = [...from.s];
    if (from?.t) copy.t = [copyLengthData(from.t[0]), copyLengthData(from.t[1])];
    return copy;
}

export const mixNumber = (p: number, a: number, b: number) => a + (b - a) * p;
/**
 * The result is as long as `a`; `b` must have at least as many numbers, or the rest become NaN.
 */
export const mixNumberArray = (p: number, a: number[], b: number[]) => a.map((value, i) => mixNumber(p, value, b[i]));
/**
 * The unit comes from `a` and that of `b` isn't looked at, so both keyframes need the same unit.
 */
export const mixILengthData = (p: number, a: ILengthData, b: ILengthData): ILengthData => [
    a[0],
    clipFloat(a[1] + p * (b[1] - a[1])),
];
export const mixIVector2 = (p: number, a: IVector2, b: IVector2): IVector2 => [
    clipFloat(mixNumber(p, a[0], b[0])),
    clipFloat(mixNumber(p, a[1], b[1])),
];
export const mixILengthVector2 = (p: number, a: ILengthVector2, b: ILengthVector2): ILengthVector2 => [
    mixILengthData(p, a[0], b[0]),
    mixILengthData(p, a[1], b[1]),
];
/** A clip isn't interpolated: it changes when the later keyframe is reached. */
export const mixIClip = (p: number, a: IClip, b: IClip) => (p === 1 ? b : a);

/**
 * A missing side counts as the neutral transform: from nothing to a scale of 3, the scale halfway
 * is 2.
 */
export function mixEnumTransformData(p: number, a?: EnumTransformData, b?: EnumTransformData): EnumTransformData {
    const from = a ?? new EnumTransformData();
    const to = b ?? new EnumTransformData();
    const mixed = new EnumTransformData();
    mixed.r = mixNumber(p, from.r, to.r);
    mixed.s = mixIVector2(p, from.s, to.s);
    mixed.t = mixILengthVector2(p, from.t, to.t);
    return mixed;
}

function milliseconds(word: string) {
    // Tests for "ms" first, since it contains "s" too: "250ms" gives 250 and "0.5s" gives 500. A
    // number without a unit counts as seconds.
    return word.indexOf('ms') > 0 ? Number(word.replace('ms', '')) : Number(word.replace('s', '')) * 1000;
}

/**
 * Expects seven words in a fixed order, with single spaces. "spin 2s linear 100ms infinite normal
 * none" gives a duration of 2000, a delay of 100 and an iteration of -1.
 */
export function analyAnimationCmd(text: string): AnimationCmd | undefined {
    const words = text.split(' ');
    if (words.length !== 7) {
        // Not printed with the default `switches`, so the only sign of a malformed command is that
        // its animation is missing.
        error('AnimationCmd Error, 动画样式解析错误！缺少参数');
        return undefined;
    }
    const [name, duration, timingFunction, delay, iteration, direction, fillMode] = words;
    return Object.assign(new AnimationCmd(name), {
        duration: milliseconds(duration),
        timingFunction,
        delayTime: milliseconds(delay),
        iteration: iteration === 'infinite' ? -1 : Number(iteration),
        direction,
        fillMode,
    });
}

/**
 * Malformed commands are dropped and the others kept, so the result can be an empty array.
 */
export const animation = (text: string) =>
    format_space(text)
        .split(',')
        .map((part) => analyAnimationCmd(part.trim()))
        .filter((cmd) => cmd !== undefined);
