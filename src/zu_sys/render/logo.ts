/** Removes the start screen. Called when the game has something to show. */
export const removeLogo = () => document.getElementById('logo')?.remove();

/** Undefined in browsers, where the start screen is an element of the page. Other hosts draw it in each frame. */
export const drawLogo: (() => void) | undefined = undefined;
