import type { FileDependInfo } from '../util/depend';
import { loadFile } from './object_load.minigame';

/** Returns the bytes of a single file, which the host downloads and caches. */
export const loadRes = ({ path }: FileDependInfo): Promise<Uint8Array> => loadFile(path);
