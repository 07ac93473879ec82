import type { FileDependInfo } from '../util/depend';
import { loadFile } from './object_load.minigame';

/** The host fetches single files itself, and keeps them. */
export const loadRes = ({ path }: FileDependInfo): Promise<Uint8Array> => loadFile(path);
