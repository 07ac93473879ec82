/** The start picture goes when the game has something to show. */
export const removeLogo = () => document.getElementById('logo')?.remove();

/** Draws the start picture over the game, where no page does so by itself. */
export const drawLogo: (() => void) | undefined = undefined;
