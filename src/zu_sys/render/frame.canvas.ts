/** Where there is no page the game fills the whole screen. */
export const screenSize = () => ({ width: innerWidth, height: innerHeight });
