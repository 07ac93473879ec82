import { completeCanvas } from './canvas.canvas';

/**
 * Adds the `style` that the game sets on its canvas. It has no effect: the runtime always fills its window with the
 * canvas.
 */
export const style = (canvas: object) => completeCanvas(canvas);
