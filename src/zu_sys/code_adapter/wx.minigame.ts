import { installPage } from './install.canvas';
import { page } from './window.minigame';

const own = globalThis.document as unknown as Record<string, unknown> | undefined;

/**
 * Defines the global names of a page, but passes no touches to the game. Extends the host's own `document`, if it has
 * one, instead of replacing it.
 */
const { document, ...others } = page;
if (own && !('__isAdapterInjected' in globalThis)) Object.assign(own, document);
installPage({ ...others, ...(!own && { document }), wx });
