import { RenderLauncher } from './render_launcher.canvas';

export const removeLogo = () => RenderLauncher.destroy();

/** The game draws on the same canvas already: whoever draws last in a frame is seen. */
export const drawLogo = () => RenderLauncher.webgldemo?.loop();
