/*
 * Names the kinds of cached resources; at run time they are plain strings, and `T` gives callers
 * the type of `link`.
 */
import type { ZuAudio } from 'zu_sys/media/audio';
import type { ZuFont } from 'zu_sys/render/font';
import type { Kind } from './res';

export const RES_IMAGE: Kind<HTMLImageElement> = 'RES_IMAGE';
export const RES_FONT: Kind<ZuFont> = 'RES_FONT';
export const RES_AUDIO: Kind<ZuAudio> = 'RES_AUDIO';
export const RES_FILE: Kind<Uint8Array> = 'RES_FILE';
/** Blob URL of a file's content. */
export const RES_BLOB: Kind<string> = 'RES_BLOB';
