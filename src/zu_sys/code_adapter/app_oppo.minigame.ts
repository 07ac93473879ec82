import { followDocumentTouches } from './screen_event.minigame';

const { qg } = globalThis as unknown as { qg: Pick<typeof wx, 'createCanvas' | 'createImage'> };

Object.assign(globalThis, { canvas: document.createElement('canvas') });
// The host's WebGL doesn't accept the canvases and images that the host's own functions create.
qg.createCanvas = () => document.createElement('canvas');
qg.createImage = () => document.createElement('img');
followDocumentTouches();
