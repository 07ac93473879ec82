import { followDocumentTouches } from './screen_event.minigame';

const { qg } = globalThis as unknown as { qg: Pick<typeof wx, 'createCanvas' | 'createImage'> };

Object.assign(globalThis, { canvas: document.createElement('canvas') });
// The host's own makers give what its WebGL doesn't take.
qg.createCanvas = () => document.createElement('canvas');
qg.createImage = () => document.createElement('img');
followDocumentTouches();
