import * as bus from '../native/base/event';
import { completeCanvas } from './canvas.canvas';
import { crypto } from './crypto.minigame';
import document from './document.canvas';
import { HTMLCanvasElement, HTMLElement } from './element.canvas';
import { HTMLImageElement } from './image.minigame';
import { localStorage } from './local_storage.minigame';
import { XMLHttpRequest } from './request.minigame';
import { WebSocket } from './socket.minigame';

const scope = globalThis as unknown as Record<string, unknown>;
const { screenWidth: width, screenHeight: height, pixelRatio, language } = wx.getSystemInfoSync();

/** Global names of a page that the host may lack. The loop below removes those that the host has. */
const missing = {
    XMLHttpRequest,
    WebSocket,
    localStorage,
    // The first canvas of a run is the one on the screen.
    canvas: completeCanvas(scope.canvas ?? wx.createCanvas()),
    navigator: { userAgent: '', language, onLine: true },
    location: { href: '', hash: '', search: '', origin: '', reload: () => wx.exitMiniProgram() },
    innerWidth: width,
    innerHeight: height,
    devicePixelRatio: pixelRatio,
    screen: { width, height, availWidth: width, availHeight: height, colorDepth: 24 },
};

for (const name of Object.keys(missing)) if (scope[name]) delete (missing as Record<string, unknown>)[name];

/** Global names that the game and its libraries expect of a page. */
export const page: Record<string, unknown> = {
    ...missing,
    crypto,
    document,
    HTMLElement,
    HTMLImageElement,
    HTMLCanvasElement,
    Image: HTMLImageElement,
    addEventListener: bus.addListener,
    removeEventListener: bus.removeListener,
    dispatchEvent: bus.dispatchEvent,
};
