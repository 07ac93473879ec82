import type { FileDependInfo } from '../util/depend';
import { loadFile } from './object_load.minigame';

/** Single files are downloaded and cached by the host. */
export const loadRes = ({ path }: FileDependInfo): Promise<Uint8Array> => loadFile(path);
