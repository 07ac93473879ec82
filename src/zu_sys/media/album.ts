import { never } from '../native/silent';

export { SizeType, SourceType } from '../native/util/enum';

export const saveImageToPhotosAlbum = never;
export const previewImage = never;
export const chooseImage = never;
