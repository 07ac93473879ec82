export const createImage = () => wx.createImage();
