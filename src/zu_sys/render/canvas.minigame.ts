export const createCanvas = () => wx.createCanvas();
