import { reDefinedCanvas } from './define_global_canvas.minigame';
import { followDocumentTouches } from './screen_event.minigame';

// This host has a page of its own, down to the names.
Object.assign(globalThis, { canvas: document.createElement('canvas') });
reDefinedCanvas();
followDocumentTouches();
