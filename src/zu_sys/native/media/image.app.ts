/*
 * Previews, picks and saves images through the app, turning the game's arguments into plain
 * numbers, flags and text.
 */
import { Native } from 'zu_sys/native_impl/core/index.app';
import { methodWithReply, oneWayMethod } from 'zu_sys/native_impl/util/facade.app';
import { SizeType, SourceType } from '../util/enum';

export { SizeType, SourceType } from '../util/enum';

const preview = oneWayMethod(Native.Image, 'preview');
const choose = methodWithReply(Native.Image, 'choose');

export const saveImageToPhotosAlbum = oneWayMethod(Native.Image, 'saveToPhotosAlbum');

/**
 * An unknown `current` has index -1, which becomes 0, the first image. For ['a', 'b'] and 'b', the
 * app gets 1 and the list as JSON.
 */
export const previewImage = (images: string[], current: string) =>
    preview(Math.max(images.indexOf(current), 0), JSON.stringify(images));

export const chooseImage = (count = 9, size = SizeType.Compressed, source = SourceType.Album) =>
    choose(count, size === SizeType.Compressed, source === SourceType.Camera);
