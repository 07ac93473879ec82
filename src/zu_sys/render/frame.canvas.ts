/** Returns the size of the window in CSS pixels. On hosts without a page, the game fills it. */
export const screenSize = () => ({ width: innerWidth, height: innerHeight });
