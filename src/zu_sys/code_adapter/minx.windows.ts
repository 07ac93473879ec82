import { completeCanvas } from './canvas.canvas';

/** Adds members that a canvas has in a page, such as `style`, if the runtime's canvas lacks them. */
export const style = (canvas: object) => completeCanvas(canvas);
