import { RenderLauncher } from './render_launcher.canvas';

/** Functions that draw over the game, such as notices. */
export const overlays = new Set<() => void>();

export const removeLogo = () => RenderLauncher.destroy();

/** Draws the start screen and the overlays last in each frame, since they share the game's canvas. */
export const drawLogo = () => {
    RenderLauncher.webgldemo?.loop();
    for (const draw of overlays) draw();
};
