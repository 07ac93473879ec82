import { reDefinedCanvas } from './define_global_canvas.minigame';
import { followDocumentTouches } from './screen_event.minigame';

// This host already defines the global names of a page, such as `document`.
Object.assign(globalThis, { canvas: document.createElement('canvas') });
reDefinedCanvas();
followDocumentTouches();
