import { Animation, AnimeTools, type KeyFrames } from 'zu_gui/engine/animation_tools';
import type { Element } from 'zu_gui/engine/element';
import { AnimationCmd } from 'zu_gui/engine/tools';
import { getRealNode } from 'zu_gui/widget/painter';
import { findNodeByAttr } from 'zu_gui/widget/vnode';
import { Widget } from 'zu_gui/widget/widget';

const PRESS_TIME_MS = 150;
const OPEN_TIME_MS = 175;

const command = (name: string, duration: number) =>
    Object.assign(new AnimationCmd(name), { iteration: 1, duration, fillMode: 'both' });

/** Animates the scale of a button that is pressed or released. */
export function playScaleAnimation(element: Element, from: number, to: number) {
    const name = 'nodeScaleAnim';
    const frames = new Animation(name).add(0, 'transform', `scale(${from})`).add(1, 'transform', `scale(${to})`);
    element.style.addAnimation(AnimeTools.initRuntimeAnimation(command(name, PRESS_TIME_MS), frames));
}

function scale(widget: Widget, id: string | undefined, from: number, to: number) {
    const element = getRealNode(id === undefined ? widget.tree : findNodeByAttr(widget.tree, 'id', id));
    if (element) playScaleAnimation(element, from, to);
}

export const downAnim = (widget: Widget, from = 1, to = 0.8) => scale(widget, undefined, from, to);
export const upAnim = (widget: Widget, from = 0.8, to = 1) => scale(widget, undefined, from, to);
/** Like `downAnim`, for the element with this id. */
export const IDdownAnim = (widget: Widget, id: string, from = 1, to = 0.8) => scale(widget, id, from, to);
export const IDupAnim = (widget: Widget, id: string, from = 0.8, to = 1) => scale(widget, id, from, to);

/** Pop-up animation, to be used as `openAnim` of a screen. */
export function getOpenAnimCmd(endCall?: () => void): { cmd: AnimationCmd; frames: KeyFrames; endCall?: () => void } {
    const name = 'commonOpenScaleAnim';
    const frames = new Animation(name)
        .add(0, 'opacity', '0.3')
        .add(1, 'opacity', '1')
        .add(0, 'transform', 'scale(0.6)')
        .add(0.75, 'transform', 'scale(1.05)')
        .add(1, 'transform', 'scale(1)');
    return { cmd: command(name, OPEN_TIME_MS), frames, endCall };
}

/** A widget with methods to find its elements. */
export class RootWidget extends Widget {
    getNodeById(id: string) {
        return this.getNodeByTag('id', id);
    }

    /** Without `value`, returns the first element that has the attribute. */
    getNodeByTag(attribute: string, value?: unknown) {
        return getRealNode(findNodeByAttr(this.tree, attribute, value));
    }
}

type Method = () => unknown;

/**
 * Decorator that first calls the overridden method, then the decorated one. For classes below `RootWidget`, the
 * overridden method is that of the grandparent class.
 */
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

/** Formats 1234 as "1.2k". */
export function unitConvert(amount: number): string {
    const unit = units.find(([from]) => amount >= from);
    if (!unit) return String(amount);
    const [from, sign] = unit;
    return `${((Math.trunc((amount * 10) / from) | 0) / 10).toFixed(1)}${sign}`;
}

const letters = 'abcdefghijklmnopqrstuvwxyz';
const pairs = [...letters.slice(0, 8)].flatMap((first) => [...letters].map((second) => first + second));
/** One unit for each group of three digits. */
const signs = ['', 'K', 'M', 'B', 'T', ...pairs];

const digitsOf = (amount: number) => BigInt(Math.floor(amount)).toString();

/** Formats 1050 as "1.05K". The number may have any length. */
export function bigIntStrUnitConvert(amount: number): string {
    const digits = digitsOf(amount);
    const groups = Math.ceil(digits.length / 3) - 1;
    const lead = digits.length - 3 * groups;
    const fraction = groups ? digits.slice(lead, lead + 2) : '';
    return digits.slice(0, lead) + (Number(fraction) ? `.${fraction}` : '') + (signs[groups] ?? '');
}

/** Keeps the first group of digits: 12345 becomes 12000. */
export function numberFloor(amount: number): number {
    const digits = digitsOf(amount);
    const lead = digits.length % 3 || 3;
    return Number(digits.slice(0, lead).padEnd(digits.length, '0'));
}

/** Formats an amount of coins: from 1000 in 贯, from 10 million in 万贯. */
export function numberConvert(amount: number): string {
    if (amount >= 1e7) return `${Math.floor(amount / 1e7)}万贯`;
    return amount >= 1000 ? `${Math.floor(amount / 1000)}贯` : String(amount);
}
