/*
 * Stands in for a page's `document` with fixed state values. Listeners and events go to the shared
 * event bus, and new elements come from the render modules or are plain `HTMLElement` objects.
 */
import * as bus from '../native/base/event';
import { createCanvas } from '../render/canvas';
import { createImage } from '../render/image';
import { HTMLElement } from './element.canvas';

const makers: Record<string, () => unknown> = { canvas: createCanvas, img: createImage };

/** Replaces the `document` of a page: holds listeners, and creates canvases and images. */
export default {
    readyState: 'complete',
    visibilityState: 'visible',
    hidden: false,
    fullscreen: true,
    location: globalThis.location,
    scripts: [],
    style: {},
    ontouchstart: null,
    ontouchmove: null,
    ontouchend: null,
    onvisibilitychange: null,
    parentNode: null,
    parentElement: null,
    body: new HTMLElement(),
    addEventListener: bus.addListener,
    removeEventListener: bus.removeListener,
    dispatchEvent: bus.dispatchEvent,
    // Tags match in either case: 'CANVAS' calls `createCanvas`, while 'div' has no maker and gives
    // a plain element.
    createElement: (tag: string) => makers[tag.toLowerCase()]?.() ?? new HTMLElement(),
    getElementById: () => null,
    // Only the exact selector 'canvas' finds something, namely the global canvas.
    querySelector: (tag: string) => (tag === 'canvas' ? (globalThis as { canvas?: unknown }).canvas : null),
};
