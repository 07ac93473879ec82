import { completeCanvas } from './canvas.canvas';

/** Gives the canvas the looks that the game sets: the runtime shows it over its whole window, whatever they say. */
export const style = (canvas: object) => completeCanvas(canvas);
