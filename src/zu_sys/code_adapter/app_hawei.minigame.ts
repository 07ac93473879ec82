import { reDefinedCanvas } from './define_global_canvas.minigame';
import { followDocumentTouches } from './screen_event.minigame';

// This host has a DOM of its own, including the global names.
Object.assign(globalThis, { canvas: document.createElement('canvas') });
reDefinedCanvas();
followDocumentTouches();
