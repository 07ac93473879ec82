/** Removes the start screen. Called when the game has something to show. */
export const removeLogo = () => document.getElementById('logo')?.remove();

/** Undefined, since the start screen is an element of the page. Hosts without a page draw it in each frame. */
export const drawLogo: (() => void) | undefined = undefined;
