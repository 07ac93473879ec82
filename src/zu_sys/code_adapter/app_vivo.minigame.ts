/*
 * Installs the page's members and `wx`, fixes the canvas size, then follows the host's touches.
 */
import { reDefinedCanvas } from './define_global_canvas.minigame';
import { installPage } from './install.canvas';
import { followHostTouches } from './screen_event.minigame';
import { page } from './vivo_window.minigame';

installPage({ ...page, wx });
reDefinedCanvas();
followHostTouches();
