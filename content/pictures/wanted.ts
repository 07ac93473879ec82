/** Pictures that are still to be drawn, with their size. Until then a labelled sheet of that size stands in. */
export const wanted: Record<string, [width: number, height: number]> = {};
