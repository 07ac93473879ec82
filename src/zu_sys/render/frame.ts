/** The part of the page that the game fills: all of it on a phone, an upright frame in the middle on a wide screen. */
export const gameFrame = () => document.getElementById('frame') ?? document.body;

/** Its size in page pixels. */
export const screenSize = () => {
    const { clientWidth: width, clientHeight: height } = gameFrame();
    return width && height ? { width, height } : { width: innerWidth, height: innerHeight };
};
