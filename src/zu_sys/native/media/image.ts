import { never } from '../silent';

export enum SizeType {
    Original = 'original',
    Compressed = 'compressed',
}

export enum SourceType {
    Album = 'album',
    Camera = 'camera',
}

export const saveImageToPhotosAlbum = never;
export const previewImage = never;
export const chooseImage = never;
