/**
 * Returns the element that the game fills: the whole page on a phone, a portrait frame in the middle on a wide screen.
 */
export const gameFrame = () => document.getElementById('frame') ?? document.body;

/** Returns the size of the game's frame in CSS pixels. */
export const screenSize = () => {
    const { clientWidth: width, clientHeight: height } = gameFrame();
    return width && height ? { width, height } : { width: innerWidth, height: innerHeight };
};
