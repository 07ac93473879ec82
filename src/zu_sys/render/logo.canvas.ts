import { RenderLauncher } from './render_launcher.canvas';

/** Functions that draw something over the game in each frame, such as a notice. */
export const overlays = new Set<() => void>();

export const removeLogo = () => RenderLauncher.destroy();

/** Draws the start screen and the overlays. Called in each frame after the game's screens, which share the canvas. */
export const drawLogo = () => {
    RenderLauncher.webgldemo?.loop();
    for (const draw of overlays) draw();
};
