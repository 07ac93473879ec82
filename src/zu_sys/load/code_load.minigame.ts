import type { FileDependInfo } from '../util/depend';
import { FileLoad } from './file_load';

/** Code comes with the game's packages: none is ever fetched. */
export class CodeLoad extends FileLoad {
    override add() {}
}

/** Nothing that this host fetches runs, but a phone that was switched off may have only the beginning of a file. */
export const isWhole = async ({ size }: FileDependInfo, bytes: Uint8Array): Promise<boolean> => bytes.length === size;

export const loadCodeFromBytes = async (path: string): Promise<never> => {
    throw new Error(`${path}: this host runs only what came with the game`);
};
