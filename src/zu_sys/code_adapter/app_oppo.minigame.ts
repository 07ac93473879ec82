import { followDocumentTouches } from './screen_event.minigame';

const { qg } = globalThis as unknown as { qg: Pick<typeof wx, 'createCanvas' | 'createImage'> };

Object.assign(globalThis, { canvas: document.createElement('canvas') });
// The game creates canvases and images with `wx`, which is the same object as `qg` on this host.
qg.createCanvas = () => document.createElement('canvas');
qg.createImage = () => document.createElement('img');
followDocumentTouches();
