import type { FileDependInfo } from '../util/depend';
import { FileLoad } from './file_load';

/** Does nothing, since all code comes with the game's packages. */
export class CodeLoad extends FileLoad {
    override add() {}
}

/**
 * Whether a file is complete. Checks only its size: this host runs no downloaded code, but a phone that was switched
 * off may have stored only the beginning of a file.
 */
export const isIntact = async ({ size }: FileDependInfo, bytes: Uint8Array): Promise<boolean> => bytes.length === size;

export const loadCodeFromBytes = async (path: string): Promise<never> => {
    throw new Error(`${path}: this host runs only what came with the game`);
};
