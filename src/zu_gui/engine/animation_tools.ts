/*
 * Holds the data of animations and the rules for mixing their values. Animation parses keyframes
 * from text; initRuntimeAnimation combines such keyframes with a parsed command into a
 * RuntimeAnimation, which carries the state of one playback. Animatable gathers the playbacks of
 * one element and connects their listeners to its style. While they play, cloneAttrFrame and
 * mixFrameData supply the values at and between keyframes. The keyframes themselves may be shared
 * by several playbacks, so their values must not be modified.
 */
import type { Element } from './element';
import {
    type AnimationCmd,
    clipFloat,
    copyEnumTransformData,
    copyLengthData,
    type EnumTransformData,
    type IClip,
    type ILengthData,
    type ITransformEntry,
    mixEnumTransformData,
    mixIClip,
    mixILengthData,
    mixNumber,
    mixNumberArray,
    readTransform,
    StyleMap,
    Tools,
} from './tools';

export enum DirectionTypes {
    normal = 'normal',
    reverse = 'reverse',
    alternate = 'alternate',
    alternate_reverse = 'alternate-reverse',
}

/** Keys of the properties that are interpolated, except `filter`. */
export enum FrameClassKeys {
    transform = 'd9',
    opacity = 'b3',
    left = 'a0',
    top = 'd8',
    width = 'e8',
    height = 'y',
    translateX = 'e2',
    translateY = 'e3',
    cellId = 'cellId',
}

/** Progress from 0 to 1, the value at this point, and optional data. */
export type KeyFrame = [progress: number, value: unknown, more?: unknown];
/**
 * Keyframes of one property. Playback searches them from the front, so they must be in ascending
 * order of progress.
 */
export type Track = { key: string; data: KeyFrame[] };
export type KeyFrames = { name: string; attrs: Track[] };

export class AttrFrames {
    constructor(public key: string) {}
}

export class RuntimeKeyFrame {
    constructor(
        public progress: number,
        public dataKey: string,
        public dataValue: unknown,
    ) {}
}

type Listener = (name: string, element: Element) => void;
type LoopListener = (name: string, runs: number, element: Element) => void;

export class RuntimeAnimation {
    duration = 0;
    totalTime = 0;
    timingFunction: AnimationCmd['timingFunction'] = 'linear';
    /**
     * Milliseconds to wait before the first run.
     */
    delayTime = 0;
    /**
     * Number of runs to play, or -1 to repeat without end.
     */
    iteration = 1;
    direction = 'normal';
    fillMode = 'none';
    startTime = 0;
    /** Milliseconds that the animation has run, including its delay. */
    runedTime = 0;
    /** Number of the current run, from 1; 0 before the start. */
    runtimeCount = 0;
    attrKeysList: string[];
    /**
     * Current value of each property, by key. It stays empty until something is shown, which is
     * how AnimationControl.finish knows whether the element was changed.
     */
    stateRuntime = new Map<string, unknown>();
    startListener?: Listener;
    iteratListener?: LoopListener;
    endListener?: Listener;

    constructor(
        public name: string,
        public animaCfg: KeyFrames,
    ) {
        // Taken once, so tracks that are added to the keyframes later are missing here.
        this.attrKeysList = animaCfg.attrs.map((track) => track.key);
    }
}

/** All running animations of an element, by name. */
export class Animatable {
    /**
     * Keyed by name: adding a second animation with the same name replaces the first without
     * calling its end listener.
     */
    animations = new Map<string, RuntimeAnimation>();
    delayTime = 0;
    /**
     * Time of the last frame that was applied; undefined until the object is registered.
     */
    lastTime?: number;
    startTime?: number;

    constructor(public target: Element) {}

    /**
     * AnimationControl registers this object under its target, so it has to be removed there
     * before the target changes. Afterwards, a removal would look for the new element.
     */
    reset(target: Element) {
        this.clear();
        this.target = target;
    }

    clear() {
        this.delayTime = 0;
        // Forgets the time so that the next registration takes a new one. Otherwise the whole
        // pause would count as played.
        this.lastTime = undefined;
        this.startTime = undefined;
        this.animations.clear();
    }

    /**
     * Sets the listeners to the style of the current target, replacing earlier ones. They run when
     * AnimationControl reports a start, a finished run or the end.
     */
    add(animation: RuntimeAnimation) {
        const { style } = this.target;
        animation.startListener = (name, element) => style.animStart(name, element);
        animation.iteratListener = (name, runs, element) => style.animLoop(name, runs, element);
        animation.endListener = (name, element) => style.animEnd(name, element);
        this.animations.set(animation.name, animation);
    }

    remove(animation: RuntimeAnimation) {
        // Removes whatever is stored under the name, even if it is another object than the one
        // passed in.
        this.removeByName(animation.name);
    }

    removeByName(name: string) {
        this.animations.delete(name);
    }
}

/** Builds keyframes in code. Those of one property must be added in ascending order of progress. */
export class Animation implements KeyFrames {
    attrs: Track[] = [];

    constructor(public name: string) {}

    /**
     * Adds a keyframe to the property's track, which is created on first use, and returns the
     * object so that calls can be chained. The text is parsed by property name, but the track is
     * stored under the key from StyleMap.
     */
    add(progress: number, property: string, text: string) {
        const key = StyleMap[property] ?? property;
        let track = this.attrs.find((one) => one.key === key);
        if (!track) {
            track = { key, data: [] };
            this.attrs.push(track);
        }
        const value = Tools.analy(property, text);
        // Brings a list of transform functions into one fixed shape. This lets 'scale(0)' be mixed
        // with 'scale(1) translateY(-50px)', although the second has one more function.
        const flat = key === FrameClassKeys.transform ? readTransform(value as ITransformEntry[]) : value;
        track.data.push([progress, flat]);
        return this;
    }
}

const length = (t: number, a: unknown, b: unknown) => mixILengthData(t, a as ILengthData, b as ILengthData);
const number = (t: number, a: unknown, b: unknown) => mixNumber(t, a as number, b as number);

/**
 * Selects the rule by track key, so most entries use the short keys and not property names. The
 * casts check nothing: both values must have been parsed for the same property.
 */
const mixers: Record<string, (t: number, a: unknown, b: unknown) => unknown> = {
    [FrameClassKeys.transform]: (t, a, b) => mixEnumTransformData(t, a as EnumTransformData, b as EnumTransformData),
    [FrameClassKeys.translateX]: length,
    [FrameClassKeys.translateY]: length,
    [FrameClassKeys.left]: length,
    [FrameClassKeys.top]: length,
    [FrameClassKeys.width]: length,
    [FrameClassKeys.height]: length,
    [FrameClassKeys.opacity]: (t, a, b) => clipFloat(number(t, a, b)),
    // A cell number has to be whole. Halfway between cells 0 and 3, 1.5 is rounded to 2.
    [FrameClassKeys.cellId]: (t, a, b) => Math.round(number(t, a, b)),
    filter: (t, a, b) => mixNumberArray(t, a as number[], b as number[]),
    imageClip: (t, a, b) => mixIClip(t, a as IClip, b as IClip),
};

/**
 * Values under these keys are copied by cloneAttrFrame before they are used.
 */
const pairs: string[] = [FrameClassKeys.translateX, FrameClassKeys.translateY, FrameClassKeys.left, FrameClassKeys.top];

export class AnimeTools {
    /**
     * Creates the state for one playback, with the run count and elapsed time at 0. The keyframes
     * are referenced, not copied. totalTime is the duration of a single run, without delay or
     * repetitions.
     */
    static initRuntimeAnimation(cmd: AnimationCmd, frames: KeyFrames): RuntimeAnimation {
        const animation = new RuntimeAnimation(cmd.name, frames);
        const { duration, delayTime, direction, fillMode, timingFunction, iteration } = cmd;
        return Object.assign(animation, {
            duration,
            totalTime: duration,
            delayTime,
            direction,
            fillMode,
            timingFunction,
            iteration,
        });
    }

    /**
     * The result ends up on the element. Copying transforms and positions keeps later changes
     * there from reaching the shared keyframes; other values are passed on as they are.
     */
    static cloneAttrFrame(key: string, value: unknown): unknown {
        if (key === FrameClassKeys.transform) return copyEnumTransformData(value as EnumTransformData);
        return pairs.includes(key) ? copyLengthData(value as ILengthData) : value;
    }

    /** Interpolates between two keyframes. Values that can't be interpolated change at the second one. */
    static mixFrameData(key: string, t: number, from: unknown, to: unknown): unknown {
        // Looks at own entries only, so a key that equals the name of an inherited object member
        // finds no rule.
        const mix = Object.hasOwn(mixers, key) ? mixers[key] : undefined;
        return mix ? mix(t, from, to) : t === 1 ? to : from;
    }
}
