import { completeCanvas } from './canvas.canvas';

/**
 * Adds members that a canvas has in a page, such as `style`. Styles have no effect: the runtime always fills its window
 * with the canvas.
 */
export const style = (canvas: object) => completeCanvas(canvas);
