/** Images that are still to be drawn, with their size. Until then, a labelled placeholder is shown. */
export const wanted: Record<string, [width: number, height: number]> = {};
