import { FileLoad } from './file_load';

/** Code comes with the game's packages: none is ever fetched. */
export class CodeLoad extends FileLoad {
    override add() {}
}

/** Nothing that this host fetches runs. */
export const isWhole = async () => true;

export const loadCodeFromBytes = async (path: string): Promise<never> => {
    throw new Error(`${path}: this host runs only what came with the game`);
};
