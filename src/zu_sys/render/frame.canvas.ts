/** Size of the whole screen, which the game fills on hosts without a page. */
export const screenSize = () => ({ width: innerWidth, height: innerHeight });
