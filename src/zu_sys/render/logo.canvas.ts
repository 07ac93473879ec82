import { RenderLauncher } from './render_launcher.canvas';

/** What else is drawn over the game. */
export const overlays = new Set<() => void>();

export const removeLogo = () => RenderLauncher.destroy();

/** The game draws on the same canvas already: whoever draws last in a frame is seen. */
export const drawLogo = () => {
    RenderLauncher.webgldemo?.loop();
    for (const draw of overlays) draw();
};
