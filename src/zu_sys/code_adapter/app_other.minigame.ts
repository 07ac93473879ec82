/*
 * Installs the page's members together with `wx`, then follows the host's touches.
 */
import { installPage } from './install.canvas';
import { followHostTouches } from './screen_event.minigame';
import { page } from './window.minigame';

installPage({ ...page, wx });
followHostTouches();
