export const createCanvas = () => document.createElement('canvas');
