export const createImage = () => new Image();
