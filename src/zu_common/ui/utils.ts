import { Animation, AnimeTools, type KeyFrames } from 'zu_gui/engine/animation_tools';
import type { Element } from 'zu_gui/engine/element';
import { AnimationCmd } from 'zu_gui/engine/tools';
import { getRealNode } from 'zu_gui/widget/painter';
import { findNodeByAttr } from 'zu_gui/widget/vnode';
import { Widget } from 'zu_gui/widget/widget';

const PRESS_TIME = 150;
const OPEN_TIME = 175;

const command = (name: string, duration: number) =>
    Object.assign(new AnimationCmd(name), { iteration: 1, duration, fillMode: 'both' });

/** How a button gives way to a finger. */
export function playScaleAnimation(element: Element, from: number, to: number) {
    const name = 'nodeScaleAnim';
    const frames = new Animation(name).add(0, 'transform', `scale(${from})`).add(1, 'transform', `scale(${to})`);
    element.style.addAnimation(AnimeTools.initRuntimeAnimation(command(name, PRESS_TIME), frames));
}

function scale(widget: Widget, id: string | undefined, from: number, to: number) {
    const element = getRealNode(id === undefined ? widget.tree : findNodeByAttr(widget.tree, 'id', id));
    if (element) playScaleAnimation(element, from, to);
}

export const downAnim = (widget: Widget, from = 1, to = 0.8) => scale(widget, undefined, from, to);
export const upAnim = (widget: Widget, from = 0.8, to = 1) => scale(widget, undefined, from, to);
/** The same for the element of that id. */
export const IDdownAnim = (widget: Widget, id: string, from = 1, to = 0.8) => scale(widget, id, from, to);
export const IDupAnim = (widget: Widget, id: string, from = 0.8, to = 1) => scale(widget, id, from, to);

/** A screen's `openAnim`: it pops up. */
export function getOpenAnimCmd(endCall?: () => void): { cmd: AnimationCmd; frames: KeyFrames; endCall?: () => void } {
    const name = 'commonOpenScaleAnim';
    const frames = new Animation(name)
        .add(0, 'opacity', '0.3')
        .add(1, 'opacity', '1')
        .add(0, 'transform', 'scale(0.6)')
        .add(0.75, 'transform', 'scale(1.05)')
        .add(1, 'transform', 'scale(1)');
    return { cmd: command(name, OPEN_TIME), frames, endCall };
}

/** A widget that finds its elements. */
export class RootWidget extends Widget {
    getNodeById(id: string) {
        return this.getNodeByTag('id', id);
    }

    /** With no value the first element that has the attribute. */
    getNodeByTag(attribute: string, value?: unknown) {
        return getRealNode(findNodeByAttr(this.tree, attribute, value));
    }
}

type Method = () => unknown;

/** Runs the method of the class above before the decorated one. */
export function Override(target: object, name: string, descriptor: PropertyDescriptor): PropertyDescriptor {
    const parent = Object.getPrototypeOf(target);
    const base: object = target instanceof RootWidget ? Object.getPrototypeOf(parent) : parent;
    const own = descriptor.value as Method;
    return {
        ...descriptor,
        value(this: unknown) {
            (base as Record<string, Method | undefined>)[name]?.call(this);
            return own.call(this);
        },
    };
}

// ---- amounts

const units: [from: number, sign: string][] = [
    [1e9, 'b'],
    [1e6, 'm'],
    [1e3, 'k'],
];

/** 1234 is 1.2k. */
export function unitConvert(amount: number): string {
    const unit = units.find(([from]) => amount >= from);
    if (!unit) return String(amount);
    const [from, sign] = unit;
    return `${((Math.trunc((amount * 10) / from) | 0) / 10).toFixed(1)}${sign}`;
}

const letters = 'abcdefghijklmnopqrstuvwxyz';
const pairs = [...letters.slice(0, 8)].flatMap((first) => [...letters].map((second) => first + second));
/** One sign for each three digits. */
const signs = ['', 'K', 'M', 'B', 'T', ...pairs];

const digitsOf = (amount: number) => BigInt(Math.floor(amount)).toString();

/** 1050 is 1.05K, however many digits there are. */
export function bigIntStrUnitConvert(amount: number): string {
    const digits = digitsOf(amount);
    const groups = Math.ceil(digits.length / 3) - 1;
    const lead = digits.length - 3 * groups;
    const fraction = groups ? digits.slice(lead, lead + 2) : '';
    return digits.slice(0, lead) + (Number(fraction) ? `.${fraction}` : '') + (signs[groups] ?? '');
}

/** 12345 is 12000. */
export function numberFloor(amount: number): number {
    const digits = digitsOf(amount);
    const lead = digits.length % 3 || 3;
    return Number(digits.slice(0, lead).padEnd(digits.length, '0'));
}

/** In strings of a thousand coins. */
export function numberConvert(amount: number): string {
    if (amount >= 1e7) return `${Math.floor(amount / 1e7)}万贯`;
    return amount >= 1000 ? `${Math.floor(amount / 1000)}贯` : String(amount);
}
