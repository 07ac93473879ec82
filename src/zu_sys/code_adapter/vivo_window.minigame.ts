import * as bus from '../native/base/event';
import { HTMLElement } from './element.canvas';
import { HTMLImageElement } from './image.minigame';

const { addListener: addEventListener, removeListener: removeEventListener, dispatchEvent } = bus;
const own = document as unknown as Record<string, unknown>;

own.addEventListener ??= addEventListener;
own.removeEventListener ??= removeEventListener;
own.dispatchEvent ??= dispatchEvent;

/** Global names that this host lacks, although it has a document. */
export const page: Record<string, unknown> = {
    HTMLElement,
    HTMLImageElement,
    Image: HTMLImageElement,
    addEventListener,
    removeEventListener,
    dispatchEvent,
    canvas: document.createElement('canvas'),
};
