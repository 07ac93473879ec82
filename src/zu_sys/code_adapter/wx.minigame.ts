import { installPage } from './install.canvas';
import { page } from './window.minigame';

const own = globalThis.document as unknown as Record<string, unknown> | undefined;

/** Makes the page's names known, for scripts that bring their own touches. A document that the host has keeps its name. */
const { document, ...others } = page;
if (own && !('__isAdapterInjected' in globalThis)) Object.assign(own, document);
installPage({ ...others, ...(!own && { document }), wx });
