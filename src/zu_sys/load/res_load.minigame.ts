import type { FileDependInfo } from '../util/depend';
import { loadFile } from './object_load.minigame';

/** Returns the bytes of a file. Downloads the file if it isn't cached. */
export const loadRes = ({ path }: FileDependInfo): Promise<Uint8Array> => loadFile(path);
