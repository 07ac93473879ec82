/** Removes the start screen. Called when the game has something to show. */
export const removeLogo = () => document.getElementById('logo')?.remove();

/** Draws the start screen over the game on hosts without a page. In browsers, it is an element of the page. */
export const drawLogo: (() => void) | undefined = undefined;
