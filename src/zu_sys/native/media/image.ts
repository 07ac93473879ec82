import { never } from '../silent';

export { SizeType, SourceType } from '../util/enum';

export const saveImageToPhotosAlbum = never;
export const previewImage = never;
export const chooseImage = never;
