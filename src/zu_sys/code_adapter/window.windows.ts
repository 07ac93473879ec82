import * as bus from '../native/base/event';
import { showNotice } from '../render/notice';
import document from './document.canvas';
import { HTMLCanvasElement, HTMLElement } from './element.canvas';
import { fillWithMathRandom, makeCrypto } from './random.canvas';

/** The runtime can neither restart nor close the game. */
const reload = () => showNotice('请重新打开游戏', '关掉游戏，再打开就能接着玩。');

/** Global names that the game and its libraries expect of a page, and that this runtime may lack. */
export const page: Record<string, unknown> = {
    document,
    location: globalThis.location ?? { href: '', hash: '', search: '', origin: '', reload },
    crypto: makeCrypto(fillWithMathRandom),
    HTMLElement,
    HTMLImageElement: HTMLElement,
    HTMLCanvasElement,
    addEventListener: bus.addListener,
    removeEventListener: bus.removeListener,
    dispatchEvent: bus.dispatchEvent,
};
